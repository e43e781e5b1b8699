/**
 * The new buildings that a development company enters. All pages share one list, so a late change such as a finished upload
 * appears on whichever page is open.
 */
import { reactive } from 'vue'
import type { FormRule } from '@/components/form/formCheck'
import { returnToForm } from '@/components/form/returnToForm'
import { toChineseNumber } from '@/core/format'
import { globalStore } from '@/core/store'
import { onPageReturn } from '@/kit/page'

/** Typed numbers are strings, and empty fields are absent. Pictures and videos are URLs. */
export interface CompanyHouseType {
  id: number
  room: number
  living: number
  bath: number
  orientation?: string
  area?: string
  /** Yuan per square metre. */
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
  /** Whether its section for pictures and videos is expanded. */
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

/** Whether deleting the project would lose any input. */
export const isFilledIn = (project: CompanyProject) =>
  !!(project.buildingName || project.city || project.street || project.buildingInfoList.length) ||
  media.some((field) => project[field].length)

const requiredFields = {
  buildingName: ['请填写', '名称'],
  city: ['请选择', '城市'],
  street: ['请填写', '街道名称'],
  videosUrl: ['请上传', '视频'],
  areaPhotosUrl: ['请上传', '区位图'],
  buildingPhotosUrl: ['请上传', '图片'],
} as const
type RequiredField = keyof typeof requiredFields
const fields = Object.keys(requiredFields) as RequiredField[]

/** Name of a project's field in the form check for all projects. */
export const fieldOf = (at: number, field: RequiredField) => `${field} ${at}`

/** Values and rules of all projects, for one common form check. */
export const companyProjectValues = (projects: readonly CompanyProject[]) =>
  Object.fromEntries(projects.flatMap((project, at) => fields.map((field) => [fieldOf(at, field), project[field]])))
export const checkCompanyProjects = (projects: readonly CompanyProject[]) =>
  projects.flatMap((_, at) =>
    fields.map((field): FormRule<Record<string, unknown>> => {
      const [ask, what] = requiredFields[field]
      return [fieldOf(at, field), `${ask} 楼盘${at + 1} ${what}`]
    }),
  )

/** For the first page: creates the list with one empty project and shares it with the pages opened from there. */
export function useCompanyProjects(): CompanyProject[] {
  const projects = reactive([newProject([])])
  const share = () => globalStore.house.setCompanyAddBuildingInfoList(projects)
  share()
  // Another instance of the page may have shared its own list in the meantime.
  onPageReturn(share)
  return projects
}

const FIRST_PAGE = '/pagesA/house/mine/business/company/add/index'

/**
 * For pages opened from the first one: returns what `find` picks from the shared list. After a reload the list is gone; then this
 * returns undefined and leads back to the first page, so render nothing.
 */
export function useProjects<Found>(find: (projects: CompanyProject[]) => Found | undefined): Found | undefined {
  const found = find(globalStore.house.companyAddBuildingInfoList as CompanyProject[])
  if (!found) returnToForm('请重新填写楼盘信息', [FIRST_PAGE], FIRST_PAGE)
  return found
}
