import { formatPrice } from '@/core/money'
import { formatTime } from '@/core/time'
import * as api from '@/features/promotion/materials/api'
import { NO_QR_CODE } from '@/features/promotion/referrals/api'
import { same } from '@/platform/basics'
import { routeText } from '@/platform/routes'
import { answer, forMembers, paged, refuse } from '@server/frame'
import { examples } from '@server/routeList'
import { mp3, pdf, video } from '@server/samples/addresses'
import { isShown, refusalTo } from '@server/world/account/blocks'
import { type Member, memberById, memberByMobile } from '@server/world/account/members'
import { tellMember } from '@server/world/chat/notices'
import { counsellorById } from '@server/world/counselling/counsellors'
import { createOrder, nobody, type OrderKind } from '@server/world/orders/orders'
import { momentText } from '@server/world/orders/rows'
import * as world from '@server/world/promotion/materials'
import { daysAgo, nextId } from '@server/world/state'

const DETAIL = '/pages/min/poster/database/database_item'
const NEW_DETAIL = '/pages/min/poster/database/database_item_new'
const UPLOAD = '/pages/min/poster/Uploaddata/Uploaddata'
const { forTasks, byInvitation } = world.SampleMaterial
examples({
  '/pages/min/poster/database/database': {},
  '/pages/min/poster/database/my_database': {},
  [NEW_DETAIL]: { query: { id: forTasks, from_id: 2 }, visitors: true },
  [DETAIL]: { query: { id: byInvitation, uid: 2, activity_id: 999 }, visitors: true },
  [UPLOAD]: { query: { id: byInvitation, uid: 2 } },
})

const NO_MATERIAL = refuse('资料不存在或已下架')
const { Download, ProofState } = api

/** Only counsellors hand out materials, and only those that are earned by an activity. */
const mayIssue = (member: Member | undefined, material: world.Material) => !!material.activity && !!counsellorById(member?.id)

const faceOf = (material: world.Material) => ({
  is_new: world.isNewForm(material) ? api.NEW_FORM : '0',
  images: material.picture,
  title: material.title,
  details: material.details,
})

const courseLink = (material: world.Material) => {
  const course = world.courseWith(material)
  return course ? routeText('/pages/course/courseDetail/index', { open_id: course.id, project_type: course.kind }) : ''
}

function rowOf(material: world.Material, viewer: Member | undefined): api.MaterialItem {
  const held = world.holds(viewer, material)
  const row = { ...faceOf(material), id: material.id }
  if (world.isNewForm(material)) {
    const { fen = 0, tasks } = material
    const need_task = Number(!!tasks && world.isGivenAway(material))
    const download = held ? Download.held : undefined
    return { ...row, can_buy: Number(!!fen), need_task, price: formatPrice(fen), xiazai: Number(held), download }
  }
  const way = material.courseId ? Download.bought : Download.shared
  return { ...row, download: held ? Download.held : way, url: courseLink(material), xiafa: Number(mayIssue(viewer, material)) }
}

answer(api.materials, (paging, viewer) => {
  const offered = world.materials().filter(one => !world.isNewForm(one) || one.fen || world.isGivenAway(one))
  const { count, data } = paged(offered, paging)
  return { count, data: data.map(material => rowOf(material, viewer)) }
})

forMembers(api.myMaterials, (paging, member) => {
  const { count, data } = paged(world.heldBy(member), paging)
  return { count, data: data.map(material => ({ ...faceOf(material), information_id: material.id })) }
})

const addresses = {
  audio: mp3,
  file: pdf,
  video,
}

/** The files are named for everybody, and have addresses for whoever has the material. */
function filesOf(material: world.Material, held: boolean): api.MaterialDetail['file_manage'] {
  const kinds = Object.keys(addresses) as (keyof typeof addresses)[]
  return Object.fromEntries(
    kinds.map(kind => [
      kind,
      (material.files[kind] ?? []).map(([file_name, n]) => ({ file_name, file_url: held ? addresses[kind](n) : '' })),
    ]),
  )
}

function detailOf(material: world.Material, viewer: Member | undefined, sharer?: Member): api.MaterialDetail {
  const held = world.holds(viewer, material)
  const { title, details, picture, sections, fen, begins, ends, activity } = material
  const isFree = world.isGivenAway(material)
  const tasks = isFree ? world.tasksOf(viewer, material) : []
  const shown = { title, details, images_2: picture, xiazai: Number(held), inurls: held ? pdf(material.id) : '' }
  const info = sections.map(([heading, content]) => ({ title: heading, content }))
  if (!world.isNewForm(material)) return { ...shown, info, activity, xcx_qrcode: sharer?.xcx_qrcode, url: courseLink(material) }
  return {
    ...shown,
    info,
    threshold_start_time: formatTime(begins),
    threshold_end_time: formatTime(ends),
    tasks,
    file_manage: filesOf(material, held),
    can_buy: Number(!!fen),
    price: formatPrice(fen),
    threshold_types: !isFree ? 4 : tasks.length ? 2 : 1,
    is_claimable: Number(world.mayClaim(viewer, material)),
    claimable_type: tasks.length ? 2 : 1,
  }
}

answer(api.materialDetail, ({ id, member_id }, viewer) => {
  const material = world.materialById(id)
  if (!material) return NO_MATERIAL
  const toReview = world
    .proofs()
    .findLast(proof => proof.material === material && proof.sharer === viewer?.id && proof.state === ProofState.waiting)
  return {
    info: { ...detailOf(material, viewer, isShown(member_id) ? memberById(member_id) : undefined), bdid: toReview?.id ?? 0 },
  }
})

forMembers(api.mayShareMaterial, ({ id }, member) => {
  if (!world.materialById(id)) return NO_MATERIAL
  if (!member.xcx_qrcode) return refuse('请上传二维码', NO_QR_CODE)
})

forMembers(api.issueMaterial, ({ id, mobile }, member) => {
  const material = world.materialById(id)
  if (!material) return NO_MATERIAL
  if (!mayIssue(member, material)) return refuse('您不能下发该资料')
  const receiver = memberByMobile(mobile)
  if (!receiver) return refuse('该手机号还没有注册')
  const refusal = refusalTo(member.id, receiver.id)
  if (refusal) return refusal
  if (world.holds(receiver, material)) return refuse('对方已拥有该资料')
  world.give(receiver, material)
  const text = `${member.nickname}为您下发了资料《${material.title}》。`
  tellMember(receiver.id, { title: '收到资料', text }, routeText(DETAIL, { id: material.id, uid: member.id, activity_id: 99 }))
})

forMembers(api.claimMaterial, ({ id }, member) => {
  const material = world.materialById(id)
  if (!material) return NO_MATERIAL
  if (world.holds(member, material)) return refuse('您已拥有该资料')
  if (!world.isGivenAway(material)) return refuse('该资料现在不能免费领取')
  if (!world.mayClaim(member, material)) return refuse('请先完成任务')
  world.give(member, material)
  return { msg: '领取成功' }
})

const materialOrder: OrderKind<{ material: world.Material; sharer?: number }> = {
  obstacle: ({ detail }, buyer) => (world.holds(buyer, detail.material) ? '您已拥有该资料' : undefined),
  paid: ({ detail }, buyer) => world.give(buyer, detail.material),
  concerns: nobody,
  promoted: ({ detail: { sharer } }) => ({ sharer }),
}

forMembers(api.orderMaterial, ({ id, from_id }, buyer) => {
  const material = world.materialById(id)
  if (!material?.fen) return material ? refuse('该资料无需购买') : NO_MATERIAL
  if (world.holds(buyer, material)) return refuse('您已拥有该资料')
  const detail = { material, sharer: memberById(from_id)?.id }
  const { sn, fen } = createOrder(materialOrder, buyer, { title: `购买资料：${material.title}`, fen: material.fen, detail })
  return { data: { sn, price: fen } }
})

forMembers(api.submissions, (paging, member) => {
  const { count, data } = paged(
    world.proofs().filter(({ sender }) => sender === member.id),
    paging,
  )
  const rows = data.map(({ material, sender, at, state }) => ({
    // A tap on the row opens the material.
    id: material.id,
    images: material.picture,
    nickname: memberById(sender)!.nickname,
    title: material.title,
    addtime: momentText(at),
    status: state,
  }))
  return { count, data: rows }
})

forMembers(api.submitProof, ({ id, uid, atlas }, member) => {
  const [material, sharer] = [world.materialById(id), memberById(uid)]
  if (!material?.activity || !sharer) return NO_MATERIAL
  if (sharer === member) return refuse('不能向自己提交')
  const refusal = refusalTo(member.id, sharer.id)
  if (refusal) return refusal
  if (world.holds(member, material)) return refuse('您已拥有该资料')
  if (!atlas) return refuse('请上传截图')
  const isWaiting = (one: world.Proof) =>
    one.material === material && one.sender === member.id && one.state === ProofState.waiting
  if (world.proofs().some(isWaiting)) return refuse('您已提交，请等待审核')
  const proof = { id: nextId(), material, sender: member.id, sharer: sharer.id, pictures: atlas.split(','), at: daysAgo(0) }
  world.proofs().unshift({ ...proof, state: ProofState.waiting })
  const text = `${member.nickname}提交了《${material.title}》的截图，请审核。`
  tellMember(sharer.id, { title: '资料审核', text }, routeText(DETAIL, { id: proof.id, uid: member.id, type: 9 }))
})

const proofBy = (id: string) => world.proofs().find(one => same(one.id, id))
const NO_PROOF = refuse('提交记录不存在')

forMembers(api.proofToReview, ({ bdid }, member) => {
  const proof = proofBy(bdid)
  if (proof?.sharer !== member.id) return NO_PROOF
  const { id, material, sender, pictures, state } = proof
  const { nickname } = memberById(sender)!
  return { data: { ...detailOf(material, undefined), bdid: id, nickname, status: state, atlas: pictures.join() } }
})

forMembers(api.provenMaterial, ({ bdid }, member) => {
  const proof = proofBy(bdid)
  return proof?.sender === member.id ? { info: detailOf(proof.material, member) } : NO_PROOF
})

forMembers(api.reviewProof, ({ id, status }, member) => {
  const proof = proofBy(id)
  if (proof?.sharer !== member.id) return NO_PROOF
  if (proof.state !== ProofState.waiting) return refuse('该提交已审核')
  const passed = same(status, ProofState.passed)
  if (!passed && !same(status, ProofState.rejected)) return refuse('审核结果不正确')
  proof.state = passed ? ProofState.passed : ProofState.rejected
  const sender = memberById(proof.sender)!
  if (passed) world.give(sender, proof.material)
  const text = `您提交的《${proof.material.title}》截图${passed ? '已通过审核，现在可以下载资料。' : '未通过审核，可以重新提交。'}`
  const page = passed
    ? routeText(DETAIL, { id: proof.id, uid: member.id, type: 8 })
    : routeText(UPLOAD, { id: proof.material.id, uid: member.id })
  tellMember(sender.id, { title: '资料审核', text }, page)
})
