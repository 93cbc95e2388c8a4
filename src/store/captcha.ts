import { defineStore } from 'pinia'

/** Whether a captcha is shown. Not stored on the device. */
export const useCaptchaStore = defineStore('captcha', {
  state: () => ({ isShowCodePopup: false }),
  actions: {
    changeIsShowCodePopup(isShown: boolean) {
      this.isShowCodePopup = isShown
    },
  },
})
