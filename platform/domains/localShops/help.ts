import type { Platform } from '../../platform'
import { table } from '../../records'
import { ok, refuse } from '../../replies'
import type { Family } from './records'

export interface HelpTopic {
  name: string
  pic: string
  questions: [question: string, answer: string][]
}

export interface HelpTexts {
  topics: HelpTopic[]
  feedback: { name: string; pic: string }[]
  feedbackTypes: string[]
}

interface Feedback {
  id: number
  family: Family['name']
  userId: number
  feedbackId: number
  feedbackTypeId: number
  phone: string
  info: string
  pic: string
}

interface AnswerRating {
  id: number
  family: Family['name']
  userId: number
  questionId: number
  isSolved: boolean
}

const feedbacks = table<Feedback>('localFeedbacks')
const answerRatings = table<AnswerRating>('helpVerdicts')

const withIds = <Row extends object>(list: Row[]) => list.map((row, index) => ({ id: index + 1, ...row }))

/** Help topics with questions and answers, and the users' feedback. */
export function serveHelp({ api, db }: Platform, { name: family, prefix }: Family, texts: HelpTexts) {
  const base = `${prefix}/consult`
  api.get(`${base}/list`, 'anyone', () => ok(withIds(texts.topics).map(({ id, name, pic }) => ({ id, name, pic }))))
  api.get(`${base}/feedback/list`, 'anyone', () => ok(withIds(texts.feedback)))
  api.get(`${base}/feedback/type`, 'anyone', () => ok(withIds(texts.feedbackTypes.map((name) => ({ name })))))

  api.get(`${base}/question/list/:topicId`, 'anyone', ({ number }) => {
    const topic = texts.topics[number('topicId') - 1]
    if (!topic) throw refuse('问题分类不存在')
    return ok(
      topic.questions.map(([name, info], index) => {
        const id = number('topicId') * 100 + index
        return { id, name, qmConsultQuestionInfos: [{ id, info }] }
      }),
    )
  })

  api.post(`${base}/comm`, 'user', ({ user, number }) => {
    if (![1, 2].includes(number('comm'))) throw refuse('请选择是否解决')
    const subject = { family, userId: user.id, questionId: number('questionId') }
    db(answerRatings).removeAll(subject)
    db(answerRatings).add({ ...subject, isSolved: number('comm') === 1 })
    return ok(null, '评价成功')
  })

  api.post(`${base}/feedback/add`, 'user', ({ user, text, number }) => {
    if (!texts.feedbackTypes[number('feedbackTypeId') - 1]) throw refuse('请选择问题类型')
    if (!text('info')) throw refuse('请填写问题描述')
    db(feedbacks).add({
      family,
      userId: user.id,
      feedbackId: number('feedbackId'),
      feedbackTypeId: number('feedbackTypeId'),
      phone: text('phone'),
      info: text('info'),
      pic: text('pic'),
    })
    return ok(null, '反馈成功')
  })
}
