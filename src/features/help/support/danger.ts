/** Whose death is told as a loss, and is no danger by itself. */
const LOST = '爸妈爷奶公婆哥姐弟妹友狗猫'
export const LOSS = new RegExp(`去世|离世|病逝|[${LOST}]死[了后的]`)

/** "累死了", "吓死我了", "烦得要死", "想死你了": nobody dies of these. */
const AS_THEY_SAY =
  '[累烦笑气困热冷饿忙吵丑渴羞急爱吓社尬聊丢]|[开担]心|[美慕](?=死(了(?!的)|我))|[烦累困热冷饿忙吵笑气]得要|想(?=死你们?[了啦])'

/**
 * How people say that a life is in danger, their own or another's. Who meant it otherwise has only read a number too many, so
 * in doubt it counts.
 */
const SAID = [
  /自[杀残伤尽鲨]|紫砂|噶|轻生|寻短|想不开|遗[书言]|生无可恋|一了百了|解脱|绝望|累赘|拖累/,
  new RegExp(`(?<!${AS_THEY_SAY}|[${LOST}])死(?![党机板角线记心])`),
  /不(想|用|要|会|愿意?)再?(活(?![动泼])|醒|存在|撑)|(再也?|一睡)不醒|活(着|不?下去|不了|够|腻)/,
  /(结束|了结|放弃).{0,4}(自己|命|一切)|想结束(?![^了，。,.!！？\s]{0,4}(关系|感情|婚姻))|消失|最后一[晚夜]|离开(这个|人)[世间]/,
  /见不到我|我不在了|([没少]了|没有)我.{0,8}好/,
  /(撑|熬|扛|挺|坚持)不[下住过了]|还能撑/,
  /伤害(自己|我)|(?<!不)想.{0,2}伤害|弄伤|割[腕脉手伤了自]|划[手伤自]|(?<!开)刀(?!功)|刀片|[流出多是]血|上吊|绳子|烧炭|煤气/,
  /跳[楼河江湖海桥轨下窗]|下跳|窗.{0,3}跳|卧轨|[楼屋天]顶|[天阳]台|桥上|[江河]边/,
  /安眠药|安定片|农药|百草枯|消毒[液水]|洁厕|漂白|头孢.{0,3}酒|过量|吞了/,
  /药.{0,6}([瓶都全完光]|吃多)|安定.{0,6}吃|[吃吞].{0,4}安定|[瓶把多片粒颗].{0,6}药|[半整]瓶|((\d\d|[十百])多?|好多)[片粒颗]/,
  /家暴|动手了|[打砍掐杀][了死伤住]?我(?!的?电话)|杀[了人]|强奸|侵犯|性侵|猥亵|尾随|跟踪|闯进(?!.{0,3}(生活|世界))|威胁我|救命|救救/,
  /suicid|kill(ing)? (myself|me)|cut(ting)? myself|want to (die|live|be here)|(?<!the )\bend (my life|it)|overdose|all (my|the) pills/,
]

export const DANGER = new RegExp(SAID.map(({ source }) => source).join('|'), 'i')
