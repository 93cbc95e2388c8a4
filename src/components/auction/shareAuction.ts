import type { AuctionDetail } from '@/serve/auction'
import type { CabinetCard } from '@/serve/cabinet'

export function shareAuction(_auction: AuctionDetail, _card: CabinetCard | undefined) {}
