import { table } from '../../../records'
import { demoUser, isNeighbour } from '../../people/records'

/** Someone whom the platform has certified: shops may invite them. */
export interface Provider {
  id: number
  userId: number
}

/** What a provider is to a shop: 1 invited, 2 employed, 5 has refused. */
export interface Employee {
  id: number
  shopId: number
  userId: number
  status: 1 | 2 | 5
}

/** Hours in which an employee does not work: "2026-05-01", "14:00:00". */
export interface Leave {
  id: number
  shopId: number
  userId: number
  employeeId: number
  date: string
  offStart: string
  offEnd: string
}

/** People without a login of their own answer an invitation by themselves. */
export const isPlayedPerson = (userId: number) => isNeighbour({ id: userId })

const neighbours = [4, 5, 6, 7, 8, 9, 10, 11, 12, 13]

export const providers = table<Provider>('lifeProviders', () =>
  [demoUser.buyer, demoUser.newcomer, ...neighbours].map((userId) => ({ userId })),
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
