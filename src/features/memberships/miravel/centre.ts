/** What the Miravel centre shows, and where each of its entries leads. */
import { Brought } from '@/features/content/articles/api'
import { writeArticle } from '@/features/content/articles/article'
import { openBrought } from '@/features/content/articles/reach'
import { CARD, KINDS, POSTSCRIPT } from '@/features/content/attachments/kinds'
import { pages } from '@/platform/pages'
import type { Route } from '@/platform/pageTable'
import IconMoments from '~icons/mingcute/camera-2-line'
import IconArticles from '~icons/mingcute/document-2-line'
import IconCard from '~icons/mingcute/idcard-line'
import IconFavourites from '~icons/mingcute/star-line'
import IconPostscript from '~icons/mingcute/user-edit-line'
import IconIncome from '~icons/mingcute/wallet-3-line'
import type { MiravelCentre } from './api'

const to = (route: Route, query?: object) => () => pages.open(route, query)
const cards = to(KINDS[CARD].listPage)
const postscripts = to(KINDS[POSTSCRIPT].listPage)
const works = to('/pages/CreatorCenter/Mywork/Mywork', { type: 1 })

export const countersOf = ({ fensi, count, attention }: MiravelCentre) => [
  { label: '粉丝', value: fensi, open: to('/pages/min/my/honor') },
  { label: '关注', value: count, open: to('/pages/min/my/newAttention') },
  { label: '文章', value: attention, open: works },
]

export const TOOLS = [
  { title: '名片管理', icon: IconCard, open: cards },
  { title: '个人介绍', icon: IconPostscript, open: postscripts },
  { title: '文章管理', icon: IconArticles, open: works },
  { title: '收益查看', icon: IconIncome, open: () => openBrought(Brought.tips) },
  { title: '我的收藏', icon: IconFavourites, open: to('/pages/min/my/enshrine-new', { tabIndex: 1 }) },
  { title: '我的动态', icon: IconMoments, open: to('/pages/min/yisuse/cond/cond') },
]

export const FIRST_STEPS = [
  { title: '创建第一张名片', action: '去创建', icon: IconCard, open: cards },
  { title: '完善个人介绍', action: '去完善', icon: IconPostscript, open: postscripts },
  { title: '发布第一篇文章', action: '去发布', icon: IconArticles, open: writeArticle },
]
