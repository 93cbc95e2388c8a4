import { defineStore } from 'pinia'

/** True while the page shows its captcha. Not stored. */
export const useCaptchaStore = defineStore('captcha', {
  state: () => ({ isShowCodePopup: false }),
  actions: {
    changeIsShowCodePopup(isShown: boolean) {
      this.isShowCodePopup = isShown
    },
  },
})
