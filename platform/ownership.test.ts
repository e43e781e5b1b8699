/*
 * Tries actions that change a stored record, first as a stranger and then as the record's owner. A
 * table of actions supplies the address, the record table and a pattern that picks a fitting demo
 * record; one parameterised test runs through it. Each run opens its own platform and compares the
 * whole table before and after the calls. The stranger has to go first, because the owner's call
 * may delete the record.
 */
import { expect, test } from 'vitest'
import { complaints, reservations } from './domains/cars/records/reservations'
import { bookingTemplates } from './domains/life/records/hours'
import { lifeServices } from './domains/life/records/services'
import { pickupPersons } from './domains/mall/records/stores'
import { momentComments, moments } from './domains/people/moments/records'
import { demoUser } from './domains/people/records'
import { deliveryTemplates } from './domains/takeout/records/deliveries'
import { takeoutGoods } from './domains/takeout/records/goods'
import { medicinePersons } from './domains/takeout/records/orders'
import { createPlatform } from './index'
import type { Row, TableDefinition } from './records'
import type { Role } from './tokens'
import { testCaller } from './testCaller'

interface OwnerAction {
  address: string
  table: TableDefinition<Row>
  /** Finds a record on which its owner may perform the action. */
  of: object
  /**
   * Makes further fields of a POST body from the record's id. DELETE actions send no body and name
   * the record in the path.
   */
  form?: (id: unknown) => object
  /** The console's role, for merchants' actions. */
  role?: Role
}

const mine = { userId: demoUser.buyer }
const ofShop = { shopId: 1 }
const person = { name: '王伟', idCard: '330106199208150013', phone: '13700000000', relation: 3 }
const details = (prodId: unknown) => ({ list: [{ prodId, title: '产地', description: '杭州' }] })

const ownerActions: OwnerAction[] = [
  { address: 'POST /car/osa/cancel', table: reservations, of: { ...mine, status: 0 } },
  { address: 'DELETE /car/osa/complaint/:id', table: complaints, of: { ...mine, isHandled: false } },
  { address: 'DELETE /user/moment/delMoments/:id', table: moments, of: mine },
  { address: 'DELETE /user/delEvaluate/:id', table: momentComments, of: mine },
  { address: 'POST /warehouse/pickup/update', table: pickupPersons, of: mine, form: () => ({ ...person, userName: '王伟' }) },
  { address: 'DELETE /warehouse/pickup/:id', table: pickupPersons, of: mine },
  { address: 'POST /takeout/medicine/person/update', table: medicinePersons, of: mine, form: () => person },
  { address: 'POST /takeout/medicine/person/delete', table: medicinePersons, of: mine },
  { address: 'POST /wmstore/takeout/storeDelivery/isUse', table: deliveryTemplates, of: { ...ofShop, isUse: 0 }, form: () => ({ isUse: 1 }), role: 'takeoutSeller' },
  { address: 'POST /wmstore/takeout/ProdDetailsDescription/addOrUpdate', table: takeoutGoods, of: ofShop, form: details, role: 'takeoutSeller' },
  { address: 'POST /city-store/ProdDetailsDescription/addOrUpdate', table: lifeServices, of: ofShop, form: details, role: 'lifeSeller' },
  { address: 'POST /city-store/storeAppointment/addOrUpdate', table: bookingTemplates, of: ofShop, form: () => ({ name: '周末' }), role: 'lifeSeller' },
] // prettier-ignore

test.each(ownerActions)('$address works for the owner of a record and for nobody else', async ({ address, table, of, form, role }) => {
  const platform = createPlatform()
  const records = platform.db(table)
  // If no demo record fits the pattern, this destructuring throws, so the action fails instead of
  // passing untested.
  const { id } = records.find(of)!
  const perform = async (userId: number, shopId: number) => {
    const token = platform.tokens.issue(role ?? 'user', userId, shopId)
    const body = address.startsWith('POST') ? { id, ...form?.(id) } : undefined
    return (await testCaller(platform, role ? '/store-api' : '/api')(address.replace(':id', `${id}`), body, token)).code
  }
  // Records are live and `list()` copies only the array, so without a deep copy the comparisons
  // below would set changed rows against themselves.
  const before = structuredClone(records.list())
  // A code of 500 rather than 401 shows that the stranger's token got past the role check. Array
  // elements are evaluated from left to right, so the records are read after the call has
  // finished.
  expect([await perform(demoUser.newcomer, 2), records.list()]).toEqual([500, before])
  expect(await perform(role ? demoUser.seller : demoUser.buyer, 1)).toBe(200)
  expect(records.list()).not.toEqual(before)
  platform.close()
})
