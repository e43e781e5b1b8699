import { randomInt } from 'node:crypto'
import type { Platform } from '../../../platform'
import { formatTime } from '../../../times'
import type { Parcel, TraceEntry } from '../records/orderTypes'

interface Journey {
  /** Cities. */
  from: string
  to: string
}

/** The stages that a parcel passes, in order. */
const stages: { code: number; name: string; describe: (journey: Journey) => string }[] = [
  { code: 103, name: '已揽收', describe: ({ from }) => `【${from}】快递员已揽收您的包裹` },
  {
    code: 1002,
    name: '干线',
    describe: ({ from, to }) => `【${from}】包裹已离开${from === to ? '揽收网点' : `${from}转运中心`}，发往${to}转运中心`,
  },
  { code: 1001, name: '到达派件城市', describe: ({ to }) => `【${to}】包裹已到达${to}转运中心` },
  { code: 5, name: '派件', describe: ({ to }) => `【${to}】快递员正在为您派件，请保持电话畅通` },
  { code: 301, name: '本人签收', describe: ({ to }) => `【${to}】包裹已签收，感谢使用，期待再次为您服务` },
]

function toEntry(stage: number, journey: Journey, time: number): TraceEntry {
  const { code, name, describe } = stages[stage]!
  const text = formatTime(time)
  return { time: text, ftime: text, context: describe(journey), status: name, statusCode: String(code) }
}

const couriers = [
  { deliveryCode: 'yuantong', letters: 'YT' },
  { deliveryCode: 'zhongtong', letters: '7' },
  { deliveryCode: 'shunfeng', letters: 'SF' },
]

/** A new waybill number from one of these couriers. */
export function createWaybill(): Pick<Parcel, 'deliveryCode' | 'logisticsNo'> {
  const { deliveryCode, letters } = couriers[randomInt(couriers.length)]!
  return { deliveryCode, logisticsNo: letters + String(randomInt(1e12)).padStart(12, '0') }
}

/** A demo parcel that has already passed some stages, the first one at `since`. */
export function makeDemoParcel(journey: Journey, passed: number, since: number): Parcel {
  const trace = Array.from({ length: passed }, (_, stage) => toEntry(stage, journey, since + stage * 9 * 3600_000)).reverse()
  return { ...createWaybill(), trace, isSigned: passed === stages.length }
}

const STAGE_TIME = 15_000

/** Hands a parcel to its courier. It passes a stage every few seconds. */
export function sendParcel(
  { schedule }: Platform,
  waybill: Pick<Parcel, 'deliveryCode' | 'logisticsNo'>,
  journey: Journey,
  onSigned = () => {},
): Parcel {
  const parcel: Parcel = { ...waybill, trace: [toEntry(0, journey, schedule.now())], isSigned: false }
  const move = (stage: number) =>
    schedule.after(STAGE_TIME, () => {
      parcel.trace.unshift(toEntry(stage, journey, schedule.now()))
      if (stage < stages.length - 1) return void move(stage + 1)
      parcel.isSigned = true
      onSigned()
    })
  move(1)
  return parcel
}
