import { asFlag, asListOf, asRecord, asText, or, type Read } from '@/platform/records'

/** One preference. `name` is its kind and value, such as "球员:姚明/Yao Ming". */
export interface UserLabel {
  /** For "新秀", "签字", "评级" and "球衣": id of the chosen `AttributeOption`. */
  id: number
  name: string
  /** Id of the player or sport. */
  code?: string | number
}

export interface UserLabels {
  /** Absent until the user has chosen preferences. */
  userLabels?: UserLabel[]
  comment?: string
}

/** The four numbers are ids of an `AttributeOption`. The last digit means: 1 yes, 2 no, 3 all. */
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
    /** The search uses this preference. */
    checked: or(asFlag, false),
  },
  'name',
)
export type PreferenceTag = Read<typeof asPreferenceTag>

/** Content of `UserPersonalConfig.jsonData`. */
export const asPersonalSettings = asRecord({
  tags: asListOf(asPreferenceTag),
  /** Ids of hidden brokers, comma-separated. */
  blackAgentIds: asText,
})
export type PersonalSettings = Read<typeof asPersonalSettings>

export interface UserPersonalConfig {
  /** JSON text of `PersonalSettings`. Always write both fields, since this replaces the stored text. */
  jsonData?: string
}

export interface SavedSearch {
  id: number
  /** JSON text of the search's body, including `keyword`, without paging. */
  jsonData: string
  /** 0 = a search for auctions. */
  searchTag: number
  /** 1 = the user is notified of new results. */
  noticeFlag: number
  /** Time of the notification in minutes after midnight. */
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
