import { kits, type ServiceProduct } from '@/platform/im'

/** Opens customer service with a card in the conversation, so that both sides speak of the same thing. */
export const contactService = (product: ServiceProduct) => kits.$UIKitQiYuKit.openServiceActivity({ title: 'Tessaro', source: { title: 'Tessaro', productDetail: product } })
