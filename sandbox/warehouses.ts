/** Transfer warehouses. Those with `defaultFlag` 0 can't store cards permanently. */
export const warehouses = [
  { warehouseId: 1, warehouseName: '杭州中转仓', defaultFlag: 1 },
  { warehouseId: 2, warehouseName: '上海中转仓', defaultFlag: 0 },
]

export const warehouseOf = ({ auctionItemId }: { auctionItemId: number }) => warehouses[auctionItemId % 5 ? 0 : 1]
