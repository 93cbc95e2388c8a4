type Answer = (result: { code: number }) => void

/** Voice and video calls. Browsers don't support them, so every function just reports success. */
export function createCallKit() {
  const agree = (answer?: Answer) => answer?.({ code: 200 })
  return {
    initConfig: (
      _options: { appKey?: string; account: string; token: string; apnsCername?: string; pkCername?: string },
      answer?: Answer,
    ) => agree(answer),
    login: (_options: { account: string; token: string }, answer?: Answer) => agree(answer),
    logout: (_options: object = {}, answer?: Answer) => agree(answer),
  }
}

export type CallKit = ReturnType<typeof createCallKit>
