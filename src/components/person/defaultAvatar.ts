/** One of six pictures for people without their own, always the same for the same person. */
export const getDefaultAvatar = (userId: unknown) => `/static/image/avater${(Math.abs(Math.trunc(Number(userId))) % 6 || 0) + 1}.png`
