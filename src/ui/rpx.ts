/** Design units (rpx) for inline styles, which the build doesn't convert. */
export const rpx = (units: number) => `${units / 100}rem`
