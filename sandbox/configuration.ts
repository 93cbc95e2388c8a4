import type { AppKVConfig } from '@/serve/config'
import { act, state } from './answer'

/** The remote configuration: keys that differ from the client's defaults. Fees in fen, times in seconds. */
export const configuration = state((): AppKVConfig => ({
  min_no_ship_fee_order_amount: 50_000,
  ship_fee: 1200,
  air_ship_fee: 2300,
  auction_72_hour_delay: 259_200,
  bulkReceivingStatus: '1',
  buyerQuoterLimit: 60,
  canEbayIds: 'all',
  cardSocietyBanner: { bannerImg: 'share/openShop.png' },
  ebayBidStatus: '1',
  ebayStatus: '1',
  enableGiftCardsUsers: 'all',
  isEnableReAuctionedDesc: 'true',
  isOnlyBandS: 'false',
}))

act<typeof configuration>('configure', ({ data }) => Object.assign(configuration, data))
