import { asFlag, asListOf, asRecord, asText, or, type Read } from '@/platform/records'

/** One preference: kind, ":" and value, such as "球员:姚明/Yao Ming". */
export interface UserLabel {
  /** For "新秀", "签字", "评级" and "球衣" the code of the choice. */
  id: number
  name: string
  /** Id of the player or sport. */
  code?: string | number
}

export interface UserLabels {
  /** Absent until the user has chosen any. */
  userLabels?: UserLabel[]
  comment?: string
}

/** Codes end in 1 yes, 2 no, 3 all. */
export interface UserLabelsUpdate {
  /** Sport ids. */
  sportLabels?: string[]
  /** Player ids. */
  playerLabels?: string[]
  /** 10001 to 10003. */
  rookie?: number
  /** 30001 to 30003. */
  garded?: number
  /** 20001 to 20003. */
  auto?: number
  /** 50001 to 50003. */
  memorabilia?: number
  comment?: string
}

const asPreferenceTag = asRecord(
  {
    name: asText,
    /** Takes part in the search. */
    checked: or(asFlag, false),
  },
  'name',
)
export type PreferenceTag = Read<typeof asPreferenceTag>

/** What `jsonData` of the personal configuration holds. */
export const asPersonalSettings = asRecord({
  tags: asListOf(asPreferenceTag),
  /** Ids of hidden brokers, joined by commas. */
  blackAgentIds: asText,
})
export type PersonalSettings = Read<typeof asPersonalSettings>

export interface UserPersonalConfig {
  /** JSON text of `PersonalSettings`; always written with both fields. */
  jsonData?: string
}

export interface SavedSearch {
  id: number
  /** JSON text of the searched body with its `keyword`, without paging. */
  jsonData: string
  /** 0 = a search among auctions. */
  searchTag: number
  /** 1 = news of the search arrive the next day. */
  noticeFlag: number
  /** When they arrive, as minutes after midnight. */
  pushMinutes?: number
  noticeTimestamp?: number
}

export interface NewSavedSearch {
  jsonData: string
  searchTag: number
  /** Minutes after midnight. */
  noticeTimestamp: number
}

export interface SavedSearchNotice {
  id: number
  noticeFlag: number
  /** Minutes after midnight. */
  noticeTimestamp?: number
  searchTag: number
}
