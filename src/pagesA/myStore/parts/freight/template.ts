/** The form of a freight template: its fields, its checks, and the request body. */
import type { FreightPricingMode, StoreTransport, TransportFeeRow } from '@/api/storeFreight'
import { readJsonText } from '@/core/jsonText'
import type { CitySelection } from './cityTicks'

/** The labels of the first and the further quantities, by pricing mode. */
export const pricingModes: Record<FreightPricingMode, { name: string; first: string; further: string }> = {
  1: { name: '按件数', first: '首件(件)', further: '续件(件)' },
  2: { name: '按重量', first: '首重(kg)', further: '续重(kg)' },
  3: { name: '按体积', first: '首体积m³', further: '续体积m³' },
}

/** The fee rows are arrays here, with their values as typed. The first row of `transExpressInfo` is for the whole country. */
export interface TransportForm extends Omit<StoreTransport, 'transMailInfo' | 'transExpressInfo' | 'transEmsInfo' | 'transExpressInfoVO'> {
  transMailInfo: TransportFeeRow[]
  transExpressInfo: TransportFeeRow[]
  transEmsInfo: TransportFeeRow[]
}

const noFees = { transWeight: '', transFee: '', transAddWeight: '', transAddFee: '' }
const nationwideRow = (): TransportFeeRow => ({ cityId: -1, cityName: '全国', ...noFees })
/** A row whose cities have not been chosen yet. */
export const blankFeeRow = (): TransportFeeRow => ({ cityId: null, cityName: '', ...noFees })

export const newTransport = (): TransportForm => ({
  transName: '',
  transType: 1,
  freePostage: '',
  freePostageStatus: 0,
  transMailStatus: 0,
  transTime: '',
  transMailInfo: [nationwideRow()],
  transExpressStatus: 1,
  transExpressInfo: [nationwideRow(), blankFeeRow()],
  transEmsStatus: 0,
  transEmsInfo: [nationwideRow()],
})

function readFeeRows(text: string): TransportFeeRow[] {
  const rows = readJsonText<TransportFeeRow[]>(text)
  if (!Array.isArray(rows) || !rows.length) return [nationwideRow()]
  const asTyped = (value: unknown) => String(value ?? '')
  return rows.map(({ cityId, cityName, transWeight, transFee, transAddWeight, transAddFee }) => ({
    cityId,
    cityName,
    transWeight: asTyped(transWeight),
    transFee: asTyped(transFee),
    transAddWeight: asTyped(transAddWeight),
    transAddFee: asTyped(transAddFee),
  }))
}

export const readTransport = (template: StoreTransport): TransportForm => ({
  id: template.id,
  transName: template.transName,
  transType: (Number(template.transType) || 1) as FreightPricingMode,
  freePostage: String(template.freePostage ?? ''),
  freePostageStatus: template.freePostageStatus,
  transMailStatus: template.transMailStatus,
  transTime: template.transTime,
  transMailInfo: readFeeRows(template.transMailInfo),
  transExpressStatus: template.transExpressStatus,
  transExpressInfo: readFeeRows(template.transExpressInfo),
  transEmsStatus: template.transEmsStatus,
  transEmsInfo: readFeeRows(template.transEmsInfo),
})

export const fillCities = (row: TransportFeeRow, { chooseList, chooseListName }: CitySelection) =>
  Object.assign(row, { cityId: chooseList.join(','), cityName: chooseListName.join(',') })

/** Some records use booleans. */
export const isOn = (flag: unknown) => flag === true || Number(flag) === 1

const toNumber = (typed: unknown) => (String(typed ?? '').trim() ? Number(typed) : NaN)
const isInteger = (typed: unknown) => /^(0|[1-9]\d*)$/.test(String(toNumber(typed)))

function findFeeError(typed: unknown, fieldNumber: number, isCount: boolean): string | undefined {
  if (typed === '' || typed === null || typed === undefined) return `${fieldNumber}不能为空`
  if (isCount) return isInteger(typed) ? undefined : '只能为整数'
  return Number.isFinite(toNumber(typed)) ? undefined : '只能为数字 '
}

/** `empty` is the value of an empty field: 0 is valid, an empty string is not. */
function findRowError({ transWeight, transFee, transAddWeight, transAddFee }: TransportFeeRow, empty: '' | 0) {
  return (
    findFeeError(transWeight || empty, 1, true) ??
    findFeeError(transFee || empty, 2, false) ??
    findFeeError(transAddWeight || empty, 3, true) ??
    findFeeError(transAddFee || empty, 4, false)
  )
}

const hasCities = ({ cityId }: TransportFeeRow) => cityId != null

/** Returns the first mistake in a template, as a message for the seller. */
export function findTransportError(form: TransportForm): string | undefined {
  if (!form.transName) return '模板名称不能为空'
  const [fees, ...cityFees] = form.transExpressInfo
  if (isOn(form.transExpressStatus) && fees) {
    const findCityError = (row: TransportFeeRow) => findRowError(row, 0)
    const error = findRowError(fees, '') ?? cityFees.filter(hasCities).map(findCityError).find(Boolean)
    if (error) return error
  }
  const needsNumber = isOn(form.freePostageStatus) && form.freePostage !== ''
  return needsNumber && !Number.isFinite(toNumber(form.freePostage)) ? '只能为数字 ' : undefined
}

const toWholeNumberOrZero = (typed: unknown) => (isInteger(typed) ? toNumber(typed) : 0)
const toNumberOrZero = (typed: unknown) => (Number.isFinite(toNumber(typed)) ? toNumber(typed) : 0)

const toRequestRows = (rows: readonly TransportFeeRow[]): TransportFeeRow[] =>
  rows.filter(hasCities).map(({ cityId, cityName, transWeight, transFee, transAddWeight, transAddFee }) => ({
    cityId,
    cityName,
    transWeight: toWholeNumberOrZero(transWeight),
    transFee: toNumberOrZero(transFee),
    transAddWeight: toWholeNumberOrZero(transAddWeight),
    transAddFee: toNumberOrZero(transAddFee),
  }))

const toFlag = (flag: unknown) => (isOn(flag) ? 1 : 0)

/** The request body. The form itself is not changed, because the server may refuse. */
export const toTransport = (form: TransportForm): StoreTransport => ({
  ...form,
  transMailStatus: toFlag(form.transMailStatus),
  transExpressStatus: toFlag(form.transExpressStatus),
  transEmsStatus: toFlag(form.transEmsStatus),
  freePostageStatus: toFlag(form.freePostageStatus),
  transMailInfo: JSON.stringify(form.transMailInfo),
  transExpressInfo: JSON.stringify(isOn(form.transExpressStatus) ? toRequestRows(form.transExpressInfo) : form.transExpressInfo),
  transEmsInfo: JSON.stringify(form.transEmsInfo),
})
