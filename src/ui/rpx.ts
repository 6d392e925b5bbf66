/** Design units for inline styles, which the style step doesn't see. */
export const rpx = (units: number) => `${units / 100}rem`
