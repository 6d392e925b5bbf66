const GRIDS = [
  { rows: 1, columns: 1 },
  { rows: 1, columns: 2 },
  { rows: 2, columns: 2 },
  { rows: 2, columns: 3 },
  { rows: 3, columns: 3 },
]

/** The smallest that has room for so many pictures; beyond the largest they stand in one row. */
export const gridOf = (pictures: number) =>
  GRIDS.find(({ rows, columns }) => rows * columns >= pictures) ?? { rows: 1, columns: pictures }
