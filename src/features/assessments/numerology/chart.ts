import { readJson } from '@/platform/routes'

export const JOINT_NUMBERS = 12

/** Adds up, then sums the digits until one is left. */
function reduceNum(...terms: number[]): number {
  const sum = terms.reduce((all, term) => all + term, 0)
  return sum < 10 ? sum : reduceNum(...digitsOf(String(sum)))
}
const digitsOf = (text: string) => [...text].map(Number)

/** The numbers of a birthday written YYYYMMDD; none for anything but eight digits. `O` is the life number. */
export function chartOf(birthday: string) {
  if (!/^\d{8}$/.test(birthday)) return undefined
  const pairAt = (start: number) => birthday.slice(start, start + 2)
  const baseOf = (pair: string) => reduceNum(...digitsOf(pair))

  const [AB, CD, EF, GH] = [pairAt(6), pairAt(4), pairAt(0), pairAt(2)]
  const [I, J, K, L] = [baseOf(AB), baseOf(CD), baseOf(EF), baseOf(GH)]
  const [M, N] = [reduceNum(I, J), reduceNum(K, L)]
  const O = reduceNum(M, N)
  const [P, Q] = [reduceNum(M, O), reduceNum(N, O)]
  const [S, T] = [reduceNum(J, M), reduceNum(I, M)]
  const [V, W] = [reduceNum(K, N), reduceNum(L, N)]
  const [R, U, X] = [reduceNum(P, Q), reduceNum(S, T), reduceNum(V, W)]
  const joints = [
    [I, J, M],
    [K, L, N],
    [M, N, O],
    [J, M, S],
    [I, M, T],
    [T, S, U],
    [N, O, Q],
    [M, O, P],
    [Q, P, R],
    [K, N, V],
    [L, N, W],
    [V, W, X],
  ]
  const positions = { AB, CD, EF, GH, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X }
  return {
    ...positions,
    inner: reduceNum(M, N, O),
    outer: reduceNum(U, R, X),
    subconscious: reduceNum(I, O, L),
    late: [V, W, X].join(''),
    jointNums: joints.map(digits => digits.join('')),
  }
}

export type NumerologyChart = NonNullable<ReturnType<typeof chartOf>>

/** A chart from an address is worked out anew from its birthday, so that it is whole or nothing. */
export function readChart(text: string | undefined) {
  const { EF, GH, CD, AB } = readJson<Partial<NumerologyChart>>(text) ?? {}
  return chartOf([EF, GH, CD, AB].join(''))
}

export const codesOf = (chart: NumerologyChart) => ({
  personality: String(chart.O),
  heart: String(chart.inner),
  circumcenter: String(chart.outer),
  subconscious: String(chart.subconscious),
  later: chart.late,
  unite: chart.jointNums.join(','),
})
