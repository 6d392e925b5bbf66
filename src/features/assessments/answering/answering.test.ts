import { showPart } from '@test/app'
import { expect, test } from 'vitest'
import { h, reactive } from 'vue'
import Answer from './Answer.vue'

/** In a branching test "是" leads to the third question, "否" to the second; from there nothing leads on. */
async function showTest(props: { appraisaltype?: string; isReviewed?: boolean } = {}) {
  const questions = reactive(
    [1, 2, 3].map(id => ({
      id,
      useranswer: '',
      option_json: [
        { o_p: 'A', o_n: '是', o_t: id === 1 ? '3' : '' },
        { o_p: 'B', o_n: '否', o_t: id === 1 ? '2' : '' },
      ],
    })),
  )
  const submitted: string[] = []
  const answers = () => questions.map(({ useranswer }) => useranswer || '-').join('')
  const app = await showPart(() => h(Answer, { questtionList: questions, ...props, onSubmit: () => submitted.push(answers()) }))
  async function tap(...texts: string[]) {
    for (const text of texts) await app.tap(text)
  }
  return { app, tap, answers, submitted }
}

test('each answer moves on, an earlier one can be changed, and the last hands the test in, once', async () => {
  const { app, tap, submitted } = await showTest()
  await tap('是', '交卷')
  expect([app.toast(), submitted]).toEqual(['未完成答题，无法提交', []])
  await tap('上一题', '否', '是', '否', '否')
  expect(submitted).toEqual(['BAB'])
})

test('handing in with answers missing is asked first, and a no leads to the first of them', async () => {
  const { app, tap, submitted } = await showTest()
  await tap('下一题', '是', '交卷')
  expect(app.text()).toContain('还有 2 题未作答，确定交卷吗？')
  await tap('取消')
  expect([app.all('.answer h1')[0]?.textContent, submitted]).toEqual(['第1题', []])
  await app.wait(900)
  await tap('下一题', '下一题', '交卷', '确定')
  expect(submitted).toEqual(['-A-'])
})

test('a review changes nothing', async () => {
  const { app, tap, answers } = await showTest({ isReviewed: true })
  await tap('是')
  expect([answers(), app.text()]).toEqual(['---', expect.stringMatching(/第1题(?!.*交卷)/)])
})

test.each([
  [['是', '是', '立即交卷'], '第3题', ['A-A']],
  [['是', '立即交卷', '确定'], '第3题', ['A--']],
  [['否', '立即交卷'], '第2题', []],
  [['否', '是', '立即交卷'], '第2题', ['BA-']],
])('a branching test after %j stands at %s and hands in %j', async (taps, heading, handedIn) => {
  const { app, tap, submitted } = await showTest({ appraisaltype: '1' })
  await tap(...taps)
  expect([app.all('.answer h1')[0]?.textContent, submitted]).toEqual([heading, handedIn])
})
