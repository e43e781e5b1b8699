/** The endpoints for each area's help questions and for feedback. */
import * as life from '@/api/lifeServicesAccount'
import type { FaqRating, HelpFeedback, HelpQuestion, HelpTopic } from '@/api/localShops'
import * as takeout from '@/api/takeoutAccount'
import type { ApiResponse, Id } from '@/core/request'
import type { ShopArea } from '../../nearby/shopPlace'

export type ListTopics = () => Promise<ApiResponse<HelpTopic[]>>

interface HelpEndpoints {
  listTopics: ListTopics
  listAnswers: (topicId: Id) => Promise<ApiResponse<HelpQuestion[]>>
  rate: (verdict: FaqRating) => Promise<ApiResponse>
  listFeedbackTopics: ListTopics
  listFeedbackTypes: () => Promise<ApiResponse<{ id: Id; name: string }[]>>
  sendFeedback: (feedback: HelpFeedback) => Promise<ApiResponse>
}

export const helpEndpoints: Record<ShopArea, HelpEndpoints> = {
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
