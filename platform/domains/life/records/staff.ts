import { table } from '../../../records'
import { demoUser, isSimulatedAccount } from '../../people/records'

/** A person certified by the platform, whom shops can invite to their staff. */
export interface Provider {
  id: number
  userId: number
}

/** A person's relation to a shop: 1 invited, 2 employed, 5 declined. */
export interface Employee {
  id: number
  shopId: number
  userId: number
  status: 1 | 2 | 5
}

/** Hours off: `date` is "2026-05-01", `offStart` and `offEnd` are "14:00:00". */
export interface Leave {
  id: number
  shopId: number
  userId: number
  employeeId: number
  date: string
  offStart: string
  offEnd: string
}

/** Whether a person is made up, and so answers invitations automatically. */
export const isSimulatedUser = (userId: number) => isSimulatedAccount({ id: userId })

const simulatedUserIds = [4, 5, 6, 7, 8, 9, 10, 11, 12, 13]

export const providers = table<Provider>('lifeProviders', () =>
  [demoUser.buyer, demoUser.newcomer, ...simulatedUserIds].map((userId) => ({ userId })),
)

export const employees = table<Employee>('lifeEmployees', () => [
  { shopId: 1, userId: demoUser.buyer, status: 2 },
  { shopId: 1, userId: 4, status: 2 },
  { shopId: 1, userId: 5, status: 2 },
  { shopId: 1, userId: 6, status: 2 },
  { shopId: 1, userId: demoUser.newcomer, status: 1 },
  { shopId: 1, userId: 7, status: 5 },
  { shopId: 17, userId: 8, status: 2 },
])

export const leaves = table<Leave>('lifeLeaves')
