import type { ProvinceWithCities, StoreDeliveryAddress } from '@/api/storeFreight'
import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { listRegions } from '../../places/regions'
import { shops } from '../records/goods'
import { shipFromAddresses, type ShipFromAddress } from '../records/shopSettings'

const phonePattern = /^((\+|00)86)?1[3-9]\d{9}$|^852\d{8}$|^853\d{8}$|^(886|0)9\d{8}$/

/** The addresses that a mall store ships from. */
export function serveShipFromAddresses({ storeApi, db }: Platform) {
  const path = '/store/store/deliveryAddress'
  const listOf = (shopId: number) => db(shipFromAddresses).list({ shopId })
  const need = ({ shopId, text }: Call) => db(shipFromAddresses).need(text('id'), '地址不存在', { shopId })

  const toAddress = ({ shopId, isDefault, ...address }: ShipFromAddress): StoreDeliveryAddress => ({
    ...address,
    storeId: shopId,
    storeName: db(shops).get(shopId)?.businessName ?? '',
    isEnable: isDefault ? 1 : 0,
  })

  /** Makes one address the default: the chosen one, else the current default, else the first. */
  function keepOneDefault(shopId: number, chosen?: ShipFromAddress) {
    const all = listOf(shopId)
    const newDefault = chosen ?? all.find(({ isDefault }) => isDefault) ?? all[0]
    for (const address of all) address.isDefault = address === newDefault
  }

  function readForm({ text, number }: Call) {
    const form = {
      deliveryCompany: text('deliveryCompany'),
      contactPerson: text('contactPerson'),
      contactNumber: text('contactNumber'),
      areaCode: text('areaCode') || '+86',
      provinceId: number('provinceId'),
      provinceName: text('provinceName'),
      cityId: number('cityId'),
      cityName: text('cityName'),
      areaId: number('areaId'),
      areaName: text('areaName'),
      address: text('address'),
      lon: text('lon'),
      lat: text('lat'),
    }
    const { deliveryCompany, contactPerson, contactNumber, provinceName, cityName, areaName, address } = form
    if (!deliveryCompany || !contactPerson || !provinceName || !address) throw refuse('请填写完整的寄货信息')
    if (!phonePattern.test(contactNumber)) throw refuse('请填写正确的手机号')
    return { ...form, deliveryAddress: provinceName + cityName + areaName + address }
  }

  storeApi.get(`${path}/list`, 'store', ({ shopId }) => {
    const rows = listOf(shopId).map(toAddress)
    return { code: 200, msg: '查询成功', rows, total: rows.length }
  })
  storeApi.get(`${path}/:id`, 'store', (call) => ok(toAddress(need(call))))

  storeApi.post(path, 'store', (call) => {
    const { shopId, text } = call
    const added = db(shipFromAddresses).add({ ...readForm(call), shopId, isDefault: false })
    keepOneDefault(shopId, text('isEnable') === '1' ? added : undefined)
    return ok(null, '新增成功')
  })

  storeApi.put(path, 'store', (call) => {
    const address = need(call)
    Object.assign(address, readForm(call), { isDefault: call.text('isEnable') === '1' })
    keepOneDefault(call.shopId, address.isDefault ? address : undefined)
    return ok(null, '修改成功')
  })

  storeApi.post(`${path}/defaultAddress/:id`, 'store', (call) => {
    keepOneDefault(call.shopId, need(call))
    return ok(null)
  })

  storeApi.post(`${path}/:id`, 'store', (call) => {
    db(shipFromAddresses).remove(need(call).id)
    keepOneDefault(call.shopId)
    return ok(null, '删除成功')
  })

  storeApi.get('/system/address/addressList', 'store', () =>
    ok(
      listRegions(0).map(({ id, name, sortCode }): ProvinceWithCities => ({
        id,
        name,
        sortCode,
        sysAddressList: listRegions(id).map((city) => ({ id: city.id, name: city.name })),
      })),
    ),
  )
}
