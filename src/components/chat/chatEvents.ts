/** The parts of a chat speak to each other through the app's events, under these names. */
export const CHAT_EVENTS = {
  SEND_MSG: 'sendMsg',
  SEND_MSG_FAILED: 'sendMsgFailed',
  ON_MSG: 'onMsg',
  ON_LOAD_MORE: 'onLoadMore',
  ON_CHAT_MOUNTED: 'onChatMounted',
  ON_REEDIT_MSG: 'onReEditMsg',
  ON_REACH_BOTTOM: 'onReachBottom',
  ON_REACH_TOP: 'onReactTop',
  REPLY_MSG: 'replyMsg',
  ON_INPUT_FOCUS: 'onInputFocus',
  ON_INPUT_BLUR: 'onInputBlur',
  ON_SCROLL_BOTTOM: 'onScrollBottom',
  AIT_TEAM_MEMBER: 'aitTeamMember',
  CLOSE_EMOJI: 'closeEmoji',
  CLOSE_MENU: 'closeMenu',
  RESPONSE_TAP: 'responseTap',
  ON_CLICK_THROUGH: 'onClickThrough',
  EMOJI_AREA_CHANGE: 'emojiAreaChange',
  HANDLE_MOVE_THROUGH: 'handleMoveThrough',
} as const

type ChatEventName = (typeof CHAT_EVENTS)[keyof typeof CHAT_EVENTS]

declare module '@/platform/events' {
  interface GlobalEvents extends Record<ChatEventName, unknown> {}
}

/** Before the client id of a message, in keys of rows. */
export const MSG_ITEM_ID_PREFIX = 'message-item-'
