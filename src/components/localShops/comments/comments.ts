/** What customers say of a shop or of one of its goods. */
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
import { picturesOf, wordsOf } from '../review/said'

export interface ShownComment {
  /** For the useful mark. */
  id: Id
  /** For a report. */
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
  /** 2: only the bad ones. */
  evaluate: 2 | ''
  isPic: 1 | ''
}

/** Where the comments come from, and what is done to them there. */
export interface CommentSource {
  count: () => Promise<ApiResponse<LocalCommentStats>>
  list: (filter: CommentFilter, pageNum: number, pageSize: number) => Promise<ListPage<ShownComment>>
  mark: (id: Id, isUseful: boolean) => Promise<ApiResponse>
  /** `msg` is the number of the report. */
  report: (report: CommentReport) => Promise<ApiResponse>
  /** Offers the bad ones by themselves. */
  hasBad?: boolean
  emptyText: string
}

/** Shops of the life services have comments without stars, too. */
type ShopComment = Omit<TakeoutShopComment, 'score'> & Partial<TakeoutShopComment>

const readShopComment = ({ prodCommId, replyContent, qmProdCommAppend, ...comment }: ShopComment): ShownComment => ({
  ...comment,
  id: prodCommId,
  reportId: prodCommId,
  content: wordsOf(comment),
  pictures: picturesOf(comment),
  reply: replyContent,
  followUp: qmProdCommAppend && { ...qmProdCommAppend, pictures: splitPictures(qmProdCommAppend.pics) },
})

/** On the page of goods the words count. Stars stand for them where there are none. */
const starsWithout = (words: string, score?: number) => (words ? undefined : score)

const readGoodsComment = ({ prodCommId, skuContent, skuPics, score, ...comment }: TakeoutComment): ShownComment => ({
  ...comment,
  score: starsWithout(skuContent, score),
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
  hasBad: true,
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
  hasBad: true,
  emptyText: '暂时没有评价，期待您的评价',
})

/** The shop's answer and what was bought belong to the shop's own page. */
const readServiceComment = (comment: ProdComment): ShownComment => ({
  ...readShopComment(comment),
  score: starsWithout(wordsOf(comment), comment.score),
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

/** Loads at once: the comments are there when somebody turns to them. */
export function useComments(source: CommentSource) {
  const counts = useLoaded(() => needData(source.count()))
  const filter = ref<CommentFilter>({ evaluate: '', isPic: '' })
  const list = usePagedList((pageNum, pageSize) => source.list(filter.value, pageNum, pageSize), { size: 5, id: ({ id }) => id })

  void list.loadMore()

  return {
    source,
    list,
    counts,
    /** A name with how many there are, once that is known. */
    counted: (name: string, field: 'count' | 'isPicNum') => (counts.data.value ? `${name} ${counts.data.value[field] ?? 0}` : name),
    filter,
    /** The present comments stay until those of the new filter are there. */
    choose(chosen: CommentFilter) {
      filter.value = chosen
      return list.refresh()
    },
    toggleUseful: createToggle({
      flag: 'isLike',
      count: 'likeNum',
      rest: 500,
      send: ({ id }: ShownComment, isOn) => source.mark(id, isOn),
    }),
  }
}
