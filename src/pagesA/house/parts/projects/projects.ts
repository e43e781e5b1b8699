/**
 * The new buildings that a development company describes: one list, on which the pages work together. What arrives late,
 * such as a picture, is in it for whichever page is shown.
 */
import { reactive } from 'vue'
import type { FormRule } from '@/components/form/formCheck'
import { giveWay } from '@/components/form/giveWay'
import { toChineseNumber } from '@/core/format'
import { globalStore } from '@/core/store'
import { onPageReturn } from '@/kit/page'

/** Typed numbers are texts, and whatever has not been filled in is absent. Pictures and videos are their addresses. */
export interface CompanyHouseType {
  id: number
  room: number
  living: number
  bath: number
  orientation?: string
  area?: string
  /** Yuan a square metre. */
  price?: string
  photos: readonly string[]
}

export interface CompanyProjectPhase {
  id: number
  /** 1 listed, 0 withdrawn. */
  shelfStatus: 0 | 1
  /** 0 not on sale yet, 1 on sale, 2 sold out. */
  saleStatus: 0 | 1 | 2
  price?: string
  openTime?: string
  deliveryTime?: string
  houseTypeList: CompanyHouseType[]
  floorArea?: string
  buildingArea?: string
  buildingType?: string
  propertyRightsTerm?: string
  floorAreaRatio?: string
  greeningRate?: string
  constructionProgress?: string
  parkingCount?: string
  electricType?: string
  waterType?: string
  propertyManagementFee?: string
}

export interface CompanyProject {
  id: number
  buildingName?: string
  city?: string
  street?: string
  /** Its box for pictures and videos is unfolded. */
  showPhotosList: boolean
  videosUrl: readonly string[]
  areaPhotosUrl: readonly string[]
  buildingPhotosUrl: readonly string[]
  buildingInfoList: CompanyProjectPhase[]
}

const nextId = (list: readonly { id: number }[]) => (list.at(-1)?.id ?? 0) + 1

export const newProject = (others: readonly CompanyProject[]): CompanyProject => ({
  id: nextId(others),
  showPhotosList: true,
  videosUrl: [],
  areaPhotosUrl: [],
  buildingPhotosUrl: [],
  buildingInfoList: [],
})
export const newPhase = (others: readonly CompanyProjectPhase[]): CompanyProjectPhase => ({
  id: nextId(others),
  shelfStatus: 1,
  saleStatus: 0,
  houseTypeList: [],
})
export const newHouseType = (others: readonly CompanyHouseType[]): CompanyHouseType => ({
  id: nextId(others),
  room: 0,
  living: 0,
  bath: 0,
  photos: [],
})

export const projectName = ({ buildingName }: CompanyProject, at: number) => buildingName || `楼盘${at + 1}`
export const phaseName = (at: number) => `${toChineseNumber(at + 1)}期`
export const roomsText = ({ room, living, bath }: Pick<CompanyHouseType, 'room' | 'living' | 'bath'>) => `${room}室${living}厅${bath}卫`
export const houseTypeRowTitle = (type: CompanyHouseType, at: number) =>
  `户型${at + 1} | 户型${at + 1} ${roomsText(type)} ${type.orientation} ${type.area}`

const media = ['videosUrl', 'areaPhotosUrl', 'buildingPhotosUrl'] as const
export const lacksMedia = (project: CompanyProject) => media.some((field) => !project[field].length)

/** Whether anything would be lost with it. */
export const isFilledIn = (project: CompanyProject) =>
  !!(project.buildingName || project.city || project.street || project.buildingInfoList.length) ||
  media.some((field) => project[field].length)

const needed = {
  buildingName: ['请填写', '名称'],
  city: ['请选择', '城市'],
  street: ['请填写', '街道名称'],
  videosUrl: ['请上传', '视频'],
  areaPhotosUrl: ['请上传', '区位图'],
  buildingPhotosUrl: ['请上传', '图片'],
} as const
type Needed = keyof typeof needed
const fields = Object.keys(needed) as Needed[]

/** Names a field of one of the projects for the check of all. */
export const fieldOf = (at: number, field: Needed) => `${field} ${at}`

/** The form of all projects, and its rules: one project after the other. */
export const companyProjectValues = (projects: readonly CompanyProject[]) =>
  Object.fromEntries(projects.flatMap((project, at) => fields.map((field) => [fieldOf(at, field), project[field]])))
export const checkCompanyProjects = (projects: readonly CompanyProject[]) =>
  projects.flatMap((_, at) =>
    fields.map((field): FormRule<Record<string, unknown>> => {
      const [ask, what] = needed[field]
      return [fieldOf(at, field), `${ask} 楼盘${at + 1} ${what}`]
    }),
  )

/** For the page that begins them: an empty one to start with, shared with the pages on top. */
export function startProjects(): CompanyProject[] {
  const projects = reactive([newProject([])])
  const share = () => globalStore.house.setCompanyAddBuildingInfoList(projects)
  share()
  // Another such page may have shared its own in the meantime.
  onPageReturn(share)
  return projects
}

const FIRST_PAGE = '/pagesA/house/mine/business/company/add/index'

/**
 * For a page on top of that one: what it shows of them. After a reload there is nothing, and the page gives way to the
 * first one: show nothing then.
 */
export function useProjects<Found>(find: (projects: CompanyProject[]) => Found | undefined): Found | undefined {
  const found = find(globalStore.house.companyAddBuildingInfoList as CompanyProject[])
  if (!found) giveWay('请重新填写楼盘信息', [FIRST_PAGE], FIRST_PAGE)
  return found
}
