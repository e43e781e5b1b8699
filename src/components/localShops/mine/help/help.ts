/** Where each area keeps its questions with their answers, and takes what its users tell. */
import * as life from '@/api/lifeServicesAccount'
import type { FaqVerdict, HelpFeedback, HelpQuestion, HelpTopic } from '@/api/localShops'
import * as takeout from '@/api/takeoutAccount'
import type { ApiResponse, Id } from '@/core/request'
import type { ShopArea } from '../../nearby/shopPlace'

export type ListTopics = () => Promise<ApiResponse<HelpTopic[]>>

interface HelpDesk {
  listTopics: ListTopics
  listAnswers: (topicId: Id) => Promise<ApiResponse<HelpQuestion[]>>
  rate: (verdict: FaqVerdict) => Promise<ApiResponse>
  listFeedbackTopics: ListTopics
  listFeedbackTypes: () => Promise<ApiResponse<{ id: Id; name: string }[]>>
  sendFeedback: (feedback: HelpFeedback) => Promise<ApiResponse>
}

export const helpDesks: Record<ShopArea, HelpDesk> = {
  takeout: {
    listTopics: takeout.listTakeoutFaqTopics,
    listAnswers: takeout.listTakeoutFaqAnswers,
    rate: takeout.rateTakeoutFaqAnswer,
    listFeedbackTopics: takeout.listTakeoutFeedbackTopics,
    listFeedbackTypes: takeout.listTakeoutFeedbackTypes,
    sendFeedback: takeout.addTakeoutFeedback,
  },
  lifeServices: {
    listTopics: life.listCityFaqCategories,
    listAnswers: life.listCityFaqQuestions,
    rate: life.rateCityFaqAnswer,
    listFeedbackTopics: life.listCityFeedback,
    listFeedbackTypes: life.listCityFeedbackTypes,
    sendFeedback: life.addCityFeedback,
  },
}
