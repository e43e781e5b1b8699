/** Templates for viewing times, with separate slots for working days and for weekends with holidays. */
import { deepClone } from '@/core/format'
import type { ViewingSlot, ViewingTimeTemplate } from '../listingDraft'

type DayType = ViewingTimeTemplate['dayTypeList'][number]

const nextId = (rows: readonly { id: number }[]) => (rows.at(-1)?.id ?? 0) + 1

export function newSlot(slots: readonly ViewingSlot[]): ViewingSlot {
  const id = nextId(slots)
  return { id, name: `预约时间段${id}`, startTime: '09:00', endTime: '10:00', canBookCount: 1 }
}

const newDayType = (id: number, name: string, timeTypeIndex: 0 | 1, timeRangeList: ViewingSlot[]): DayType => ({
  id,
  name,
  timeTypeList: [
    { id: 1, name: '自定义', timeRangeList },
    { id: 2, name: '24小时' },
  ],
  timeTypeIndex,
})
const dayNames = ['工作日', '周末节假日']

/** A template without any slots yet. */
export function newTemplate(templates: readonly ViewingTimeTemplate[]): ViewingTimeTemplate {
  const id = nextId(templates)
  return { id, name: `模板${id}`, dayTypeList: dayNames.map((name, at) => newDayType(at + 1, name, 0, [])), dayTypeIndex: 0 }
}

/** Allows viewings at any time. It has one slot ready for users who switch to custom times. */
export const defaultTemplate = (): ViewingTimeTemplate => ({
  ...newTemplate([]),
  dayTypeList: dayNames.map((name, at) => newDayType(at + 1, name, 1, [newSlot([])])),
})

export const copyTemplate = (template: ViewingTimeTemplate, templates: readonly ViewingTimeTemplate[]): ViewingTimeTemplate => ({
  ...deepClone(template),
  id: nextId(templates),
  name: `${template.name}(副本)`,
})

export const isAllDay = ({ timeTypeIndex }: DayType) => timeTypeIndex === 1
export const slotsOf = ({ timeTypeList }: DayType) => timeTypeList[0]!.timeRangeList!

/** Whether a slot ends before or at its start. "00:00" is a valid end. */
export const hasInvalidSlot = ({ dayTypeList }: ViewingTimeTemplate) =>
  dayTypeList.some((day) => !isAllDay(day) && slotsOf(day).some(({ startTime, endTime }) => endTime !== '00:00' && endTime <= startTime))

/** "工作日 18:00-20:00；周末节假日 全天", or an empty text for a template without times. */
export function viewingTimeText({ dayTypeList }: ViewingTimeTemplate): string {
  if (dayTypeList.every(isAllDay)) return '随时看房'
  return dayTypeList
    .map((day) => [
      day.name,
      isAllDay(day)
        ? '全天'
        : slotsOf(day)
            .map(({ startTime, endTime }) => `${startTime}-${endTime}`)
            .join('、'),
    ])
    .filter(([, times]) => times)
    .map((parts) => parts.join(' '))
    .join('；')
}
