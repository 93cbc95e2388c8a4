import { readOrderData } from '@/components/order/readOrder'
import { toast } from '@/platform/dialogs'
import { kits } from '@/platform/im'
import { openPages, type Moves } from '@/platform/pages'
import { DeliveryType, orderApi, type AddressChangeProposal, type AddressChangeStep } from '@/serve/order'
import type { ShippingAddress } from '@/serve/user'
import { createMoneyAction } from '@/services/outcome'
import type { EditedAddress } from '@/store/cardMsg'
import { AddressStep } from '@/utils/cardData'
import { asNumber, asRecord, or, readJson } from '@/platform/records'
import { pageOptions } from '@/serve/request'

// Changes of a paid order's shipping address: one side proposes an address, the other accepts or refuses.

/** True while an address change is pending; undefined when the order couldn't be loaded. */
export async function isProposalOpen(orderNo: string, loadOptions = pageOptions): Promise<boolean | undefined> {
  const reply = await orderApi.getOrderDetail(orderNo, loadOptions)
  return reply?.resultCode === 200 && reply.data ? Boolean(readOrderData(reply.data).changeAddressStatus) : undefined
}

const asProposal = asRecord({ addressId: asNumber, diliveryType: or(asNumber, DeliveryType.mail) }, 'addressId')

/** Reads a proposal written by the other side's app. Only the address id and the delivery type are trusted. */
export function readProposal(jsonData: string | undefined) {
  const proposal = readJson(jsonData, asProposal)
  return proposal && { addressId: proposal.addressId, diliveryType: proposal.diliveryType as DeliveryType }
}

const createStep = (opensProposal: boolean, done: () => Promise<unknown>) =>
  createMoneyAction({
    name: '修改',
    send: (step: AddressChangeStep) => orderApi.postChgAddressCard(step),
    async hasHappened({ orderNo }) {
      const isOpen = await isProposalOpen(orderNo)
      return isOpen === undefined ? undefined : isOpen === opensProposal
    },
    done,
    // The request client shows no errors for this request.
    failed: (reply) => reply?.message && toast(reply.message),
  })

/**
 * `depth`: pages to close to get back to the order's page. When that page was opened from the chat, success closes it
 * too, because the proposal now shows in the chat.
 */
export function createAddressProposal(
  page: Moves,
  { orderNo, userId, diliveryType }: EditedAddress,
  { depth, fromChat }: { depth: number; fromChat: boolean },
) {
  const step = createStep(true, async () => {
    toast('操作成功')
    const isChat =
      fromChat &&
      openPages()
        .at(-depth - 2)
        ?.route.startsWith('pages/message/chat/')
    if (isChat) await kits.$UIKitStore?.uiStore.selectSession(`p2p-${userId}`)
    await page.back(isChat ? depth + 1 : depth)
  })
  return {
    send(address: ShippingAddress) {
      const proposal: AddressChangeProposal = {
        orderNo,
        addressId: Number(address.addressId),
        diliveryType,
        isConfirm: AddressStep.asked,
        json: address,
      }
      return step({
        orderNo,
        addressId: proposal.addressId,
        diliveryType,
        isConfirm: AddressStep.asked,
        jsonData: JSON.stringify(proposal),
      })
    },
    /** A proposal is being sent, or its outcome is unknown: `send` then only looks up that outcome. */
    get isOpen() {
      return step.busy || step.unknown
    },
  }
}

/** Accepts or refuses the other side's proposal. */
export function createAddressAnswer(page: Moves) {
  const step = createStep(false, () => page.back())
  const answerWith = (isConfirm: AddressStep) => (proposal: AddressChangeProposal) => {
    const { orderNo, addressId, diliveryType } = proposal
    return step({ orderNo, addressId, diliveryType, isConfirm, jsonData: JSON.stringify(proposal) })
  }
  return {
    agree: answerWith(AddressStep.agreed),
    refuse: answerWith(AddressStep.refused),
    get busy() {
      return step.busy
    },
  }
}

/** Withdraws the user's own proposal. `jsonData` becomes the content of the next card in the chat. */
export function createAddressWithdrawal() {
  const step = createStep(false, () => Promise.resolve())
  return ({ orderNo, addressId, diliveryType }: Pick<AddressChangeProposal, 'orderNo' | 'addressId' | 'diliveryType'>, jsonData: string) =>
    step({ orderNo, addressId, diliveryType, isConfirm: AddressStep.withdrawn, jsonData })
}
