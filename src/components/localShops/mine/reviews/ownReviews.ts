/** The endpoints for the reviews that the user has written. */
import * as life from '@/api/lifeServicesAccount'
import type { NewFollowUp } from '@/api/localShops'
import type { CommentFollowUp } from '@/api/takeout'
import * as takeout from '@/api/takeoutAccount'
import type { ApiResponse, ApiRows, Id } from '@/core/request'
import type { ShopArea } from '../../nearby/shopPlace'

export type OwnReview = Omit<takeout.OwnTakeoutComment, 'isAnonymous' | 'qmProdCommAppend'> &
  Partial<Pick<takeout.OwnTakeoutComment, 'isAnonymous'>> & { qmProdCommAppend?: CommentFollowUp | null }

interface ReviewSource {
  list: (pageNum: number, pageSize: number) => Promise<ApiRows<OwnReview>>
  get: (id: Id) => Promise<ApiResponse<OwnReview>>
  hideName: (id: Id) => Promise<ApiResponse>
  remove: (id: Id) => Promise<ApiResponse>
  append: (followUp: NewFollowUp) => Promise<ApiResponse>
  emptyText: string
  emptyPicture: string
  /** Whether the cards show that a name is hidden. */
  marksAnonymous: boolean
  /** For a follow-up. */
  maxPictures: number
}

export const reviewSources: Record<ShopArea, ReviewSource> = {
  takeout: {
    list: takeout.listTakeoutUserComments,
    get: takeout.getTakeoutComment,
    hideName: takeout.setTakeoutCommentAnonymous,
    remove: takeout.deleteTakeoutComment,
    append: takeout.appendTakeoutComment,
    emptyText: '您没有评论内容',
    emptyPicture: '/static/takeout/list_empty.png',
    marksAnonymous: false,
    maxPictures: 9,
  },
  lifeServices: {
    list: life.listCityUserComments,
    get: life.getCityComment,
    hideName: life.setCityCommentAnonymous,
    remove: life.delCityComment,
    append: life.appendCityComment,
    emptyText: '您没有已评论内容',
    emptyPicture: '/static/lifeServices/empty_icon_4.png',
    marksAnonymous: true,
    maxPictures: 6,
  },
}

/** Without a value, the name is visible. */
export const isAnonymous = ({ isAnonymous }: Pick<OwnReview, 'isAnonymous'>) => Number(isAnonymous ?? 0) !== 0

/** The event that tells the list below which review has a new follow-up. */
export const FOLLOWED_UP = 'appendCommentSuccessProdCommId'
