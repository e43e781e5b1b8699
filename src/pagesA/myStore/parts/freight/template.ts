/** A freight template as its form holds it, its checks, and what goes to the server. */
import type { FreightPricingMode, StoreTransport, TransportFeeRow } from '@/api/storeFreight'
import { readJsonText } from '@/core/jsonText'
import type { CitySelection } from './cityTicks'

/** What a fee row's first and further quantities are called. */
export const pricingModes: Record<FreightPricingMode, { name: string; first: string; further: string }> = {
  1: { name: '按件数', first: '首件(件)', further: '续件(件)' },
  2: { name: '按重量', first: '首重(kg)', further: '续重(kg)' },
  3: { name: '按体积', first: '首体积m³', further: '续体积m³' },
}

/** The fee rows are lists, and their values texts as typed. The couriers' first row is the one for the whole country. */
export interface TransportForm extends Omit<StoreTransport, 'transMailInfo' | 'transExpressInfo' | 'transEmsInfo' | 'transExpressInfoVO'> {
  transMailInfo: TransportFeeRow[]
  transExpressInfo: TransportFeeRow[]
  transEmsInfo: TransportFeeRow[]
}

const noFees = { transWeight: '', transFee: '', transAddWeight: '', transAddFee: '' }
const everywhere = (): TransportFeeRow => ({ cityId: -1, cityName: '全国', ...noFees })
/** For cities that are still to be chosen. */
export const blankFeeRow = (): TransportFeeRow => ({ cityId: null, cityName: '', ...noFees })

export const newTransport = (): TransportForm => ({
  transName: '',
  transType: 1,
  freePostage: '',
  freePostageStatus: 0,
  transMailStatus: 0,
  transTime: '',
  transMailInfo: [everywhere()],
  transExpressStatus: 1,
  transExpressInfo: [everywhere(), blankFeeRow()],
  transEmsStatus: 0,
  transEmsInfo: [everywhere()],
})

function readFeeRows(text: string): TransportFeeRow[] {
  const rows = readJsonText<TransportFeeRow[]>(text)
  if (!Array.isArray(rows) || !rows.length) return [everywhere()]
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

/** A template of the list for its form. */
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

/** A choice replaces the cities that the row had. */
export const fillCities = (row: TransportFeeRow, { chooseList, chooseListName }: CitySelection) =>
  Object.assign(row, { cityId: chooseList.join(','), cityName: chooseListName.join(',') })

/** Some records hold true and false. */
export const isOn = (flag: unknown) => flag === true || Number(flag) === 1

const toNumber = (typed: unknown) => (String(typed ?? '').trim() ? Number(typed) : NaN)
const isWhole = (typed: unknown) => /^(0|[1-9]\d*)$/.test(String(toNumber(typed)))

function findFeeFault(typed: unknown, place: number, isCount: boolean): string | undefined {
  if (typed === '' || typed === null || typed === undefined) return `${place}不能为空`
  if (isCount) return isWhole(typed) ? undefined : '只能为整数'
  return Number.isFinite(toNumber(typed)) ? undefined : '只能为数字 '
}

/** `empty` is what an empty field stands for. */
function findRowFault({ transWeight, transFee, transAddWeight, transAddFee }: TransportFeeRow, empty: '' | 0) {
  return (
    findFeeFault(transWeight || empty, 1, true) ??
    findFeeFault(transFee || empty, 2, false) ??
    findFeeFault(transAddWeight || empty, 3, true) ??
    findFeeFault(transAddFee || empty, 4, false)
  )
}

const hasCities = ({ cityId }: TransportFeeRow) => cityId != null

/** The first fault of a template, in the words for the seller. */
export function findTransportFault(form: TransportForm): string | undefined {
  if (!form.transName) return '模板名称不能为空'
  const [fees, ...cityFees] = form.transExpressInfo
  if (isOn(form.transExpressStatus) && fees) {
    const findCityFault = (row: TransportFeeRow) => findRowFault(row, 0)
    const fault = findRowFault(fees, '') ?? cityFees.filter(hasCities).map(findCityFault).find(Boolean)
    if (fault) return fault
  }
  const needsNumber = isOn(form.freePostageStatus) && form.freePostage !== ''
  return needsNumber && !Number.isFinite(toNumber(form.freePostage)) ? '只能为数字 ' : undefined
}

const toWholeNumberOrZero = (typed: unknown) => (isWhole(typed) ? toNumber(typed) : 0)
const toNumberOrZero = (typed: unknown) => (Number.isFinite(toNumber(typed)) ? toNumber(typed) : 0)

/** Rows that never got cities are left out. */
const toSentRows = (rows: readonly TransportFeeRow[]): TransportFeeRow[] =>
  rows.filter(hasCities).map(({ cityId, cityName, transWeight, transFee, transAddWeight, transAddFee }) => ({
    cityId,
    cityName,
    transWeight: toWholeNumberOrZero(transWeight),
    transFee: toNumberOrZero(transFee),
    transAddWeight: toWholeNumberOrZero(transAddWeight),
    transAddFee: toNumberOrZero(transAddFee),
  }))

const toFlag = (flag: unknown) => (isOn(flag) ? 1 : 0)

/** What is sent. The form stays as it was typed: the server may refuse. */
export const toTransport = (form: TransportForm): StoreTransport => ({
  ...form,
  transMailStatus: toFlag(form.transMailStatus),
  transExpressStatus: toFlag(form.transExpressStatus),
  transEmsStatus: toFlag(form.transEmsStatus),
  freePostageStatus: toFlag(form.freePostageStatus),
  transMailInfo: JSON.stringify(form.transMailInfo),
  transExpressInfo: JSON.stringify(isOn(form.transExpressStatus) ? toSentRows(form.transExpressInfo) : form.transExpressInfo),
  transEmsInfo: JSON.stringify(form.transEmsInfo),
})
