type Answer = (result: { code: number }) => void

/** Voice and video calls. A browser takes part in none, so the kit starts and stops, and does nothing in between. */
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
