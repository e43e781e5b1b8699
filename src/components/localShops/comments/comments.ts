/** Customers' comments on a shop or on one of its goods. */
import { ref } from 'vue'
import {
  getCityCommentStats,
  likeCityComment,
  listCityProductComments,
  listCityShopComments,
  reportCityComment,
  unlikeCityComment,
} from '@/api/lifeServices'
import type { CommentReport, LocalCommentStats } from '@/api/localShops'
import {
  getTakeoutProductCommentStats,
  getTakeoutShopCommentStats,
  likeTakeoutComment,
  likeTakeoutSkuComment,
  listTakeoutProductComments,
  listTakeoutShopComments,
  reportTakeoutComment,
  unlikeTakeoutComment,
  unlikeTakeoutSkuComment,
  type TakeoutComment,
  type TakeoutShopComment,
} from '@/api/takeout'
import type { Flag } from '@/api/values'
import { createToggle } from '@/components/shortVideos/toggles'
import type { ProdComment } from '@/api/reviews'
import { useLoaded } from '@/core/loaded'
import { usePagedList, type ListPage } from '@/core/pagedList'
import { splitPictures } from '@/core/pictures'
import { needData, type ApiResponse, type Id } from '@/core/request'
import { picturesOf, textOf } from '../review/reviewText'

export interface ShownComment {
  /** The id for marking the comment as useful. */
  id: Id
  /** The id for reporting the comment. */
  reportId: Id
  username: string
  userPic?: string
  createTime: string
  score?: number
  content: string
  pictures: string[]
  skuName?: string
  isLike: Flag
  likeNum: number
  reply?: string
  followUp?: Pick<ShownComment, 'createTime' | 'content' | 'pictures'>
}

export interface CommentFilter {
  /** 2 for bad comments only. */
  evaluate: 2 | ''
  isPic: 1 | ''
}

/** The endpoints for the comments on a shop or on one of its goods. */
export interface CommentSource {
  count: () => Promise<ApiResponse<LocalCommentStats>>
  list: (filter: CommentFilter, pageNum: number, pageSize: number) => Promise<ListPage<ShownComment>>
  mark: (id: Id, isUseful: boolean) => Promise<ApiResponse>
  /** The reply's `msg` is the number of the report. */
  report: (report: CommentReport) => Promise<ApiResponse>
  /** Adds a filter for bad comments. */
  hasNegativeFilter?: boolean
  emptyText: string
}

/** Comments on life-services shops may have no score. */
type ShopComment = Omit<TakeoutShopComment, 'score'> & Partial<TakeoutShopComment>

const readShopComment = ({ prodCommId, replyContent, qmProdCommAppend, ...comment }: ShopComment): ShownComment => ({
  ...comment,
  id: prodCommId,
  reportId: prodCommId,
  content: textOf(comment),
  pictures: picturesOf(comment),
  reply: replyContent,
  followUp: qmProdCommAppend && { ...qmProdCommAppend, pictures: splitPictures(qmProdCommAppend.pics) },
})

/** Comments on goods only show a score if they have no text. */
const scoreWithoutText = (text: string, score?: number) => (text ? undefined : score)

const readGoodsComment = ({ prodCommId, skuContent, skuPics, score, ...comment }: TakeoutComment): ShownComment => ({
  ...comment,
  score: scoreWithoutText(skuContent, score),
  reportId: prodCommId,
  content: skuContent,
  pictures: splitPictures(skuPics),
})

export const commentsOfShop = (storeId: Id): CommentSource => ({
  count: () => getTakeoutShopCommentStats(storeId),
  async list(filter, pageNum, pageSize) {
    const { code, rows } = await listTakeoutShopComments({ storeId, ...filter }, pageNum, pageSize)
    return { code, rows: (rows ?? []).map(readShopComment) }
  },
  mark: (commId, isUseful) => (isUseful ? likeTakeoutComment : unlikeTakeoutComment)({ commId }),
  report: reportTakeoutComment,
  hasNegativeFilter: true,
  emptyText: '暂时没有评价，期待您的评价',
})

export const commentsOfGoods = (storeId: Id, prodId: Id): CommentSource => ({
  count: () => getTakeoutProductCommentStats({ storeId, prodId }),
  async list(filter, pageNum, pageSize) {
    const { code, rows } = await listTakeoutProductComments({ storeId, prodId, ...filter }, pageNum, pageSize)
    return { code, rows: (rows ?? []).map(readGoodsComment) }
  },
  mark: (commId, isUseful) => (isUseful ? likeTakeoutSkuComment : unlikeTakeoutSkuComment)({ commId }),
  report: reportTakeoutComment,
  emptyText: '暂无，期待您的评价',
})

const lifeServices: Pick<CommentSource, 'mark' | 'report'> = {
  mark: (commId, isUseful) => (isUseful ? likeCityComment : unlikeCityComment)({ commId }),
  report: reportCityComment,
}

export const commentsOfLifeShop = (storeId: Id): CommentSource => ({
  ...lifeServices,
  count: () => getCityCommentStats({ storeId }),
  async list(filter, pageNum, pageSize) {
    const { code, rows } = await listCityShopComments({ storeId, ...filter }, pageNum, pageSize)
    return { code, rows: (rows ?? []).map(readShopComment) }
  },
  hasNegativeFilter: true,
  emptyText: '暂时没有评价，期待您的评价',
})

/** The shop's reply, the follow-up and the purchased unit are only shown on the shop's own page. */
const readServiceComment = (comment: ProdComment): ShownComment => ({
  ...readShopComment(comment),
  score: scoreWithoutText(textOf(comment), comment.score),
  skuName: undefined,
  reply: undefined,
  followUp: undefined,
})

export const commentsOfService = (prodId: Id): CommentSource => ({
  ...lifeServices,
  count: () => getCityCommentStats({ prodId }),
  async list(filter, pageNum, pageSize) {
    const { code, rows } = await listCityProductComments({ prodId, ...filter }, pageNum, pageSize)
    return { code, rows: (rows ?? []).map(readServiceComment) }
  },
  emptyText: '暂无，期待您的评价',
})

export type Comments = ReturnType<typeof useComments>

/** Starts loading at once, so that the comments are there when the user gets to them. */
export function useComments(source: CommentSource) {
  const counts = useLoaded(() => needData(source.count()))
  const filter = ref<CommentFilter>({ evaluate: '', isPic: '' })
  const list = usePagedList((pageNum, pageSize) => source.list(filter.value, pageNum, pageSize), { size: 5, id: ({ id }) => id })

  void list.loadMore()

  return {
    source,
    list,
    counts,
    /** A label with its count, once that is known: "评价 12". */
    labelWithCount: (name: string, field: 'count' | 'isPicNum') => (counts.data.value ? `${name} ${counts.data.value[field] ?? 0}` : name),
    filter,
    /** The current comments stay on screen until those for the new filter have loaded. */
    choose(chosen: CommentFilter) {
      filter.value = chosen
      return list.refresh()
    },
    toggleUseful: createToggle({
      flag: 'isLike',
      count: 'likeNum',
      delay: 500,
      send: ({ id }: ShownComment, isOn) => source.mark(id, isOn),
    }),
  }
}
