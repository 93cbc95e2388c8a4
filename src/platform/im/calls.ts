type Answer = (result: { code: number }) => void

/** Voice and video calls. A browser offers none, so this only keeps who could be called. */
export function createCallKit() {
  let account = ''
  return {
    get account() {
      return account
    },
    initConfig(_options: { appKey?: string; account: string; token: string; apnsCername?: string; pkCername?: string }, answer?: Answer) {
      answer?.({ code: 200 })
    },
    login(options: { account: string; token: string }, answer?: Answer) {
      account = options.account
      answer?.({ code: 200 })
    },
    logout(_options: object = {}, answer?: Answer) {
      account = ''
      answer?.({ code: 200 })
    },
  }
}

export type CallKit = ReturnType<typeof createCallKit>
