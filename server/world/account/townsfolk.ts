import { placeIn } from '../kit/regions'
import { cycle } from '../state'

const MAN = 1
const WOMAN = 2

/** Name, sex, qualification codes, motto, class of service. */
const COUNSELLORS: [string, number, number[], string, number][] = [
  ['沈若溪', WOMAN, [1, 3], '情绪没有对错，它只是想被听见。', 1],
  ['顾明川', MAN, [1, 4], '先睡个好觉，再谈别的。', 1],
  ['温书瑶', WOMAN, [1], '好的关系，从好好说话开始。', 2],
  ['陆嘉树', MAN, [2, 3], '每个孩子都有自己的时区。', 3],
  ['叶安然', WOMAN, [1, 11], '你不必一直坚强。', 6],
  ['程屿', MAN, [1], '工作很重要，你更重要。', 4],
  ['白舒宁', WOMAN, [4], '抑郁可以治疗，你并不孤单。', 1],
  ['宋清和', WOMAN, [2, 10], '看见自己，是改变的开始。', 6],
  ['江予安', MAN, [3], '把紧绷的身体，慢慢还给自己。', 1],
  ['唐婉秋', WOMAN, [1, 3], '婚姻里的难，值得被认真对待。', 2],
  ['韩立言', MAN, [1, 12], '不急着给答案，先把问题看清。', 5],
  ['方念慈', WOMAN, [1], '做六十分的妈妈就很好。', 3],
  ['许星禾', WOMAN, [2, 13], '允许一切慢慢发生。', 6],
  ['梁仲文', MAN, [1, 4], '二十年门诊，依然相信倾听。', 1],
  ['夏语桐', WOMAN, [2], '年轻的烦恼，也是真的烦恼。', 5],
  ['秦望舒', WOMAN, [1, 3, 11], '在安全的地方，重新认识过去。', 6],
  ['罗景行', MAN, [2], '迷茫的时候，先走一小步。', 4],
  ['孟晚晴', WOMAN, [1], '告别很难，我陪你走一段。', 6],
  ['邵云帆', MAN, [1, 3], '焦虑来了，也可以照常生活。', 1],
  ['乔以沫', WOMAN, [2, 10], '爱别人之前，先照顾好自己。', 2],
  ['杜衡', MAN, [4], '身体的不舒服，有时是心在说话。', 1],
  ['黎初夏', WOMAN, [2, 11], '说不出口的，可以画出来。', 3],
  ['袁素心', WOMAN, [1, 3], '家是练习理解的地方。', 2],
  ['傅青松', MAN, [1], '中年不是危机，是转弯。', 4],
  ['姜晓棠', WOMAN, [2], '敏感也是一种天赋。', 5],
  ['贺南山', MAN, [3, 12], '安静下来，答案会浮上来。', 6],
  ['钟灵', WOMAN, [1, 13], '你的感受，值得被当真。', 5],
  ['尹知秋', WOMAN, [1], '边界清楚了，关系才轻松。', 5],
  ['谢临风', MAN, [2, 3], '考前的心，需要稳稳托住。', 3],
  ['阮佳音', WOMAN, [2], '今天也辛苦了，来坐一会儿。', 4],
  ['任可心', WOMAN, [1, 4], '新手妈妈也需要被照顾。', 3],
  ['高致诚', MAN, [1], '男人也可以说“我很累”。', 4],
  ['余暖', WOMAN, [2, 10], '每一种心情都有来处。', 2],
  ['卢思齐', MAN, [2], '拖延背后，常常是害怕。', 4],
  ['毕雨薇', WOMAN, [1, 3], '温柔而坚定地做自己。', 5],
  ['纪怀谦', MAN, [1, 3], '理解，比建议走得更远。', 2],
  ['田小满', WOMAN, [2], '小满就好，不必圆满。', 3],
  ['骆文茵', WOMAN, [1, 11], '把日子过回自己的节奏。', 2],
]

/** Nickname, sex, motto. */
const NEIGHBOURS: [string, number, string][] = [
  ['半糖乌龙', WOMAN, '正在学习和自己好好相处'],
  ['山间晚风', MAN, '跑步第 126 天'],
  ['小鹿慢慢', WOMAN, '今天也有好好吃饭'],
  ['橘子汽水', WOMAN, ''],
  ['北方的树', MAN, '两个孩子的爸爸'],
  ['一颗青柠', WOMAN, '记录每天的三件小事'],
  ['阿澈', MAN, '少想一点，多睡一点'],
  ['云朵收藏家', WOMAN, '抬头看看天'],
  ['豆豆妈', WOMAN, '和孩子一起长大'],
  ['老周爱喝茶', MAN, ''],
  ['栗子', WOMAN, '心理学在读'],
  ['向南', MAN, '换了城市，重新开始'],
  ['木棉', WOMAN, '不慌不忙'],
  ['晴天娃娃', WOMAN, '雨总会停的'],
  ['大鱼', MAN, '写代码，也写日记'],
  ['七月', WOMAN, ''],
  ['拾光', MAN, '用相机留住好天气'],
  ['糯米团子', WOMAN, '家有两只猫'],
  ['听雨', WOMAN, '冥想练习中'],
  ['远山', MAN, '周末在山里'],
  ['薄荷', WOMAN, '做一个情绪稳定的大人'],
  ['小满同学', MAN, '考研加油'],
  ['南枝', WOMAN, '花会沿路盛开'],
  ['十一', MAN, ''],
]

const CITIES = ['北京', '上海', '广州', '杭州', '成都', '深圳', '南京']
const homeOf = (index: number) => placeIn(cycle(CITIES, index))

export const COUNSELLOR_IDS = [2, 3, ...COUNSELLORS.map((_, index) => 101 + index)]
/** Members 2 and 3 work in the first class. */
export const classIdOf = (counsellorId: number) => COUNSELLORS[counsellorId - 101]?.[4] ?? 1
export const NEIGHBOUR_IDS = NEIGHBOURS.map((_, index) => 201 + index)

/** The members whom nobody needs to sign in as: counsellors from 101, ordinary people from 201. */
export const townsfolk = () => [
  ...COUNSELLORS.map(([name, sex, verify_types, sign], index) => ({
    ...homeOf(index),
    id: 101 + index,
    nickname: name,
    name,
    sex,
    sign,
    verify_types,
    is_sale: 1,
    is_open_now: index % 3 === 2 ? 0 : 1,
    is_belvaneren: verify_types.includes(3) ? 1 : 0,
  })),
  ...NEIGHBOURS.map(([nickname, sex, sign], index) => ({
    ...homeOf(index),
    id: 201 + index,
    nickname,
    sex,
    sign,
    coins: index === 7 ? 2000 : 0,
  })),
]
