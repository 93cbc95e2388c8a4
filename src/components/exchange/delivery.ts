/** Delivery methods of an exchange: value of the backend, name, explanation. */
export const deliveryWays = [
  [0, '邮寄', '双方自行补充物流信息'],
  [1, '自提', '面对面交易'],
] as const

export type DeliveryWay = (typeof deliveryWays)[number][0]

export const nameOfWay = (way: number | undefined) => deliveryWays.find(([value]) => value === way)?.[1] ?? ''
