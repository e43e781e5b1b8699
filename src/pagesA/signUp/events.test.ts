import { expect, test } from 'vitest'
import { conferenceSignups, meetingGuests, meetings } from '~platform/domains/site/events'
import { openPage } from '~test/page'

test('a company signs up with its guests', async () => {
  const screen = await openPage('/pagesA/signUp/index')
  const fill = async (texts: Record<string, string>) => {
    for (const [label, text] of Object.entries(texts)) await screen.type(label, text)
  }
  await fill({ 请输入单位名称: '演示公司', 请输入通讯地址: '样本路1号', 请输入联系邮箱: 'a@b.test' })
  await screen.tap('点击拍摄/上传')
  await screen.pick(new File(['licence'], 'licence.png', { type: 'image/png' }))
  await fill({ 请输入企业简介: '做样本的', 请输入联系人: '林夏', 请输入联系人手机: '13800000001', 请输入联系人邮箱: 'c@d.test' })
  await screen.tap('报名')
  expect(screen.toasts()).toEqual(['请至少填写一位参会嘉宾'])

  await screen.tap('添加')
  await fill({
    请输入参会嘉宾姓名: '陈默',
    请输入参会嘉宾性别: '男',
    请输入参会嘉宾职务: '经理',
    请输入参会嘉宾电话: '16612345678',
    请输入参会嘉宾民族: '汉',
  })
  await fill({ 请输入参会嘉宾身份证号码: '33010619900307002x', 请输入个人简介: '无' })
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('手机号格式不正确')
  await fill({ 电话: '13800000002' })
  await screen.tap('保存')
  await screen.tap('编辑')
  await fill({ 姓名: '谁' })
  await screen.tap('取消')
  await screen.tap('添加')
  expect(screen.query<HTMLInputElement>('[placeholder=请输入参会嘉宾姓名]')!.value).toBe('')
  await screen.tap('取消')
  await screen.tap('报名')
  expect(screen.toasts().at(-1)).toBe('报名成功')
  const [signup] = screen.platform.db(conferenceSignups).list()
  expect(signup).toMatchObject({ logo: '', members: [{ name: '陈默', passport: '', photo: '' }] })
})

test('leaves out a damaged part of an invitation, and several people can sign up one after the other', async () => {
  const screen = await openPage('/pagesA/invitation/index', {
    before: ({ platform }) => Object.assign(platform.db(meetings).get(1)!, { agenda: '{not json', sponsor: '"text"', advantage: '[null]' }),
  })
  await screen.see('1. 一家店如何同时做好线上和线下')
  expect(screen.text()).not.toContain('议程')
  for (const [name, phone] of [
    ['林夏', '13800000001'],
    ['陈默', '13800000002'],
  ] as const) {
    await screen.type('请输入您的姓名', name)
    await screen.type('请输入您的手机号码', phone)
    await screen.tap('立即报名')
    expect(screen.text()).toContain('请输入您的姓名')
  }
  expect(
    screen.platform
      .db(meetingGuests)
      .list()
      .map(({ name, meetingId }) => [name, meetingId]),
  ).toEqual([
    ['林夏', 1],
    ['陈默', 1],
  ])
})

test('a name and a number can be left even if the meeting fails to load', async () => {
  const screen = await openPage('/pagesA/invitation/index', { before: ({ reply }) => reply('/activity/meeting/list', { code: 500 }) })
  await screen.type('请输入您的姓名', '林夏')
  // Retrying must not remove the form while somebody is typing.
  screen.hold('/activity/meeting/list')
  await screen.tap('加载失败，点击重试')
  await screen.type('请输入您的手机号码', '13800000001')
  await screen.tap('立即报名')
  expect(screen.sent.last('/activity/meeting/sign')?.body).toEqual({ name: '林夏', phone: '13800000001' })
})
