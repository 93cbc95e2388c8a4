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

// Where a paid order goes is changed by both sides: one proposes an address, the other agrees to it or not.

/** Whether a change waits for an answer; nothing when nobody can say. */
export async function isProposalOpen(orderNo: string, loadOptions = pageOptions): Promise<boolean | undefined> {
  const reply = await orderApi.getOrderDetail(orderNo, loadOptions)
  return reply?.resultCode === 200 && reply.data ? Boolean(readOrderData(reply.data).changeAddressStatus) : undefined
}

const asProposal = asRecord({ addressId: asNumber, diliveryType: or(asNumber, DeliveryType.mail) }, 'addressId')

/** Of the text that the other side's app has written only which address is meant, and how it travels. */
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
    // Nobody else says why not.
    undone: (reply) => reply?.message && toast(reply.message),
  })

/** `depth`: how many pages lie over that of the order. If a chat lies beneath it, that is where the proposal stands now. */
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
    /** One is under way, or nobody knows yet what became of it: `send` then only asks about that one. */
    get isOpen() {
      return step.busy || step.unknown
    },
  }
}

/** What the other side says to a proposal. */
export function createAddressAnswer(page: Moves) {
  const step = createStep(false, () => page.back())
  const say = (isConfirm: AddressStep) => (proposal: AddressChangeProposal) => {
    const { orderNo, addressId, diliveryType } = proposal
    return step({ orderNo, addressId, diliveryType, isConfirm, jsonData: JSON.stringify(proposal) })
  }
  return {
    agree: say(AddressStep.agreed),
    refuse: say(AddressStep.refused),
    get busy() {
      return step.busy
    },
  }
}

/** Takes an own proposal back. The chat's next card says so. */
export function createAddressWithdrawal() {
  const step = createStep(false, () => Promise.resolve())
  return ({ orderNo, addressId, diliveryType }: Pick<AddressChangeProposal, 'orderNo' | 'addressId' | 'diliveryType'>, jsonData: string) =>
    step({ orderNo, addressId, diliveryType, isConfirm: AddressStep.withdrawn, jsonData })
}
