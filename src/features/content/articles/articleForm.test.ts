import { expect, test } from 'vitest'
import { BlockType } from './api'
import { articleForm } from './articleForm'

test('the blocks become markup in their order, escaped; the empty and the unknown stay out of it', () => {
  const blocks = [
    { type: BlockType.title, title: '' },
    { type: BlockType.picture, content: '/a.png?b=1&c="2"' },
    { type: '0', title: '夜' },
    { type: BlockType.text, content: '<b>x</b>' },
    { type: BlockType.link, content: '甲', link: '/first' },
    { type: BlockType.link, content: '', link: '/nowhere' },
    { type: BlockType.link, content: '乙' },
    { type: 4, content: '?' },
    { type: BlockType.title, title: '尾声' },
  ]
  const form = articleForm(blocks)
  expect(form).toMatchObject({ title: '夜', image: '/a.png?b=1&c="2"', content2: '<b>x</b>', contentLink: '乙', link: '' })
  expect(form.content.replace(/\s*\n\s*/g, '')).toBe(
    '<div class="ac_i_1"><img src="/a.png?b=1&amp;c=&quot;2&quot;" class="image" /></div><div class="title">夜</div>' +
      '<div class="info">&lt;b&gt;x&lt;/b&gt;</div><span class="infoLink" link="/first">甲</span>' +
      '<span class="infoLink" link="">乙</span><div class="title">尾声</div>',
  )
  expect(JSON.parse(form.json)).toEqual(blocks)
})
