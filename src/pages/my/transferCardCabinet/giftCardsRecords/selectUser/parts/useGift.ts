/*
 * Holds the form for giving warehouse cards to a person and sends the gift. Cards come in through
 * `take` and the person through `choose`, which also opens the form; `send` then combines both
 * with the password and phone number into one request for `give`. On success the chosen cards are
 * cleared and the form is closed before `given` is called, while a refusal leaves them as they
 * are.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { chatPerson } from '@/services/chatPeople'
import type { ChosenCards } from '@/components/warehouse/wareCards'
import { toast } from '@/platform/dialogs'
import { plainName } from '@/platform/im'
import { orderApi, type GiftRequest, type WareCard } from '@/serve/order'
import { createMoneyAction } from '@/services/outcome'
import { useUserStore, type GiftRecipient } from '@/store/user'
import { accountKey } from '@/utils/account'
import { findGift } from './findGift'

interface Gift {
  recipient: GiftRecipient
  request: GiftRequest
}

/** A gift of cards from the warehouse. The recipient's phone number identifies the recipient, the password identifies the giver. */
export function useGift(given: (recipient: GiftRecipient) => unknown) {
  const user = useUserStore()
  const cards = shallowRef<readonly WareCard[]>([])
  const ids = shallowRef<readonly number[]>([])
  const recipient = shallowRef<GiftRecipient>()
  const shown = ref(false)
  const phone = ref('')
  const password = ref('')
  /** True after a refusal: from then on the entered phone number counts, not the remembered one. */
  const isRefused = ref(false)

  // The key starts with `accountKey()`, which keeps numbers remembered under different accounts
  // apart.
  const keyOf = ({ userId }: GiftRecipient) => `${accountKey()}-${userId}`
  const remembered = computed(() => (recipient.value && user.giftUserWithPhone[keyOf(recipient.value)]) || '')
  const phoneToSend = computed(() => (isRefused.value ? phone.value : remembered.value || phone.value))

  function choose(person: GiftRecipient) {
    // The recipient must be set first, because `remembered` is computed from it and then fills the
    // phone field.
    recipient.value = person
    isRefused.value = false
    phone.value = remembered.value
    shown.value = true
  }

  watch(shown, (isShown) => {
    if (!isShown) phone.value = password.value = ''
  })

  const give = createMoneyAction<Gift>({
    name: '赠送',
    detail: ({ recipient: receiver }) => `给${plainName(receiver.nickName || chatPerson(String(receiver.to ?? receiver.userId)).nickName)}`,
    // The password and the phone number aren't part of the content, so correcting one of them
    // leaves it unchanged.
    content: ({ request }) => [request.authenticNumber, request.toUserID],
    send: ({ request }) => orderApi.giftToSomebody(request),
    hasHappened: ({ request }) => findGift(request),
    async done(_, { recipient: receiver, request }) {
      // Saves the number from the request, since the field can be empty when a remembered number
      // was sent.
      user.setGiftUserWithPhone(keyOf(receiver), request.toUserPhoneTag)
      user.setRecentGiftCardsUsers({ ...receiver })
      toast('赠送成功')
      cards.value = []
      ids.value = []
      shown.value = false
      await given(receiver)
    },
    failed: () => void (isRefused.value = true),
  })

  // A remembered number suffices even if the phone field is empty, but after a refusal the field
  // itself must be filled.
  const canGive = computed(() => ids.value.length > 0 && password.value !== '' && phoneToSend.value !== '')

  return reactive({
    cards,
    recipient,
    shown,
    phone,
    password,
    canGive,
    isGiving: computed(() => give.busy),
    take(chosen: ChosenCards) {
      cards.value = chosen.items
      ids.value = chosen.ids
    },
    choose,
    async send() {
      if (!recipient.value || !canGive.value) return
      const request = {
        authenticNumber: [...ids.value],
        passWord: password.value,
        toUserID: Number(recipient.value.to ?? recipient.value.userId),
        toUserPhoneTag: phoneToSend.value,
      }
      await give({ recipient: recipient.value, request })
    },
  })
}

export type GiftDraft = ReturnType<typeof useGift>
