/** Options for the fields of the listing forms. */
import type { Option } from '@/components/popup/OptionSheet.vue'
import { premisesTypes, propertyTypes } from '../../listing/texts'

export interface WheelList {
  title: string
  button?: string
  options: readonly Option<string | number>[]
}

/** Options whose values are their positions, starting at 1. */
export const numberedOptions = (texts: readonly string[]) => texts.map((text, at) => ({ value: at + 1, text }))
/** Options whose values are their texts. */
export const textOptions = (texts: readonly string[]) => texts.map((text) => ({ value: text, text }))

export const orientations = textOptions(['东', '南', '西', '北'])

/** Months. */
export const leaseOptions = [
  { value: 1, text: '1个月' },
  { value: 3, text: '3个月' },
  { value: 6, text: '6个月' },
  { value: 12, text: '1年' },
]

const shopTypes = premisesTypes.storeType.map((text) => (text === '临街门面' ? '临街门店' : text))

export const shopBuildingTypePicker = { title: '请选择类型', options: numberedOptions(['商铺/写字楼出租', '商铺/写字楼出售']) }
export const propertyTypePicker: WheelList = { title: '请选择房源类型', options: numberedOptions(propertyTypes.slice(0, 5)) }
export const schoolZonePicker: WheelList = { title: '请选择学区名额', options: textOptions(['可用', '已占用', '无学区']) }
export const shopTypePicker: WheelList = { title: '请选择类型', options: numberedOptions(shopTypes) }
/** For drafts that store the name of the shop type instead of its code. */
export const shopTypeNamePicker: WheelList = { ...shopTypePicker, options: textOptions(shopTypes) }
export const sexPicker: WheelList = {
  title: '性别要求',
  button: '确定',
  options: numberedOptions(['不限', '限女生', '限男生', '优先女生', '优先男生']),
}
export const jobPicker: WheelList = {
  title: '职业类型',
  button: '确定',
  options: numberedOptions(['上班族', '学生', '教师', '医护人员', '公务员', '事业单位', '自由职业者', '工作稳定优先']),
}
export const propertyOwnerCertificatePicker = {
  title: '选择产权人证件类型',
  button: '确定',
  options: numberedOptions(['身份证', '户口本', '护照']),
}
