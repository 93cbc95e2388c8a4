import type { Player } from './card'
import { del, get, post, put, type Current } from './operation'
import type { AddressUpdate, NewAddress, ShippingAddress } from './records/address'
import type { AgentInvoicePage, InvoiceSubmitRequest } from './records/invoice'
import type {
  NewSavedSearch,
  SavedSearch,
  SavedSearchNotice,
  UserLabels,
  UserLabelsUpdate,
  UserPersonalConfig,
} from './records/preferences'
import type {
  AppleLoginRequest,
  BindPhoneRequest,
  IMTokenReply,
  LoginResult,
  OauthResult,
  PhoneLoginForm,
  SmsCodeRequest,
  SmsCodeType,
  TokenPair,
  WechatLoginRequest,
} from './records/signIn'
import type {
  CertifyResult,
  CertifyStart,
  EvaluationQuery,
  FavouriteContacts,
  FollowEntry,
  FollowQuery,
  FollowState,
  FollowToggle,
  ImpressionEntry,
  ProfileUpdate,
  ShareLog,
  StoredUserInfo,
  UserEvaluationList,
  UserProfile,
  WelcomeWord,
  WelcomeWordUpdate,
} from './records/user'

export type * from './records/address'
export type * from './records/invoice'
export type * from './records/preferences'
export type * from './records/signIn'
export type * from './records/user'

type Id = number | string

/** Omits area code 86: the backend assumes mainland China when there is none. */
function leaveOutHomeCode<Form extends SmsCodeRequest>({ areaCode, ...form }: Form) {
  return { data: (areaCode && areaCode !== '86' ? { ...form, areaCode } : form) as Form }
}

export const userApi = {
  // Sign-in and tokens
  getSmsCode: post<SmsCodeRequest>('/api/v2/user/smsCode', { ownCaptcha: true, from: leaveOutHomeCode }),
  login: post<PhoneLoginForm, LoginResult>('/api/v2/user/login', { hideLoading: true, ownCaptcha: true, from: leaveOutHomeCode }),
  oauthLogin: post<WechatLoginRequest, OauthResult>('/api/v2/wechat/oauthLogin', { hideLoading: true }),
  oauthAppleLogin: post<AppleLoginRequest, OauthResult>('/api/v2/apple/oauthLogin', { hideLoading: true }),
  bindPhone: post<BindPhoneRequest, LoginResult>('/api/v2/user/oauthLogin', { hideLoading: true, ownCaptcha: true }),
  getUserInfo: get<void, StoredUserInfo>('/api/v1/user/info', { hideLoading: true }),
  getImToken: post<void, IMTokenReply>('/api/v2/user/getImToken', { hideLoading: true, ownCaptcha: true }),
  /** `token`: the refresh token. */
  refreshToken: put<{ token: string }, TokenPair>('/api/v2/user/token', { hideLoading: true }),
  /** Sends a code to the signed-in user's phone. */
  getLogonSmsCode: post<{ codeType: SmsCodeType }>('/api/v2/logonSmsCode'),
  cancelUser: post<{ smsCode: string }>('/api/v2/user/cancelUser'),

  // Shipping addresses
  getAddressList: get<void, ShippingAddress[]>('/api/v2/address'),
  addAddress: post<NewAddress, ShippingAddress>('/api/v2/address'),
  updateAddress: put<Current<AddressUpdate>>('/api/v2/address', { hideLoading: true }),
  deleteAddress: del<Id, unknown, void>('/api/v2/address/:addressId', { from: (addressId) => ({ params: { addressId } }) }),
  /** The reply has no `addressId` when there is no default address. */
  getDefaultAddress: get<void, Partial<ShippingAddress>>('/api/v2/address/default', { hideLoading: true }),
  getAddressDetail: get<Id, ShippingAddress, void>('/api/v2/address/:addressId', { from: (addressId) => ({ params: { addressId } }) }),

  // Preferences
  userLabel: post<Current<UserLabelsUpdate>>('/api/v2/rec/user/labels'),
  getUserLabel: get<void, UserLabels>('/api/v2/rec/user/labels', { hideLoading: true }),
  getOtherUserLabel: get<Id, UserLabels, void>('/api/v2/rec/user/labels/:userId', { from: (userId) => ({ params: { userId } }) }),
  /** Takes the ids of the chosen sports, sent as `0=1&1=2`. */
  getHotPlayers: get<string[], { hotPlayer?: Player[] }, Record<number, string>>('/api/v2/systemConfig/hotPlayers', {
    from: (sportIds) => ({ data: { ...sportIds } }),
  }),
  getUserPersonalConfig: get<void, UserPersonalConfig>('/api/v2/user/userPersonalConfig', { hideLoading: true }),
  setUserPersonalConfig: post<Current<UserPersonalConfig>>('/api/v2/user/userPersonalConfig', { hideLoading: true }),

  // People
  getOtherUserInfo: get<Id, UserProfile, void>('/api/v2/userinfo/:userId', {
    hideLoading: true,
    from: (userId) => ({ params: { userId } }),
  }),
  getOpenInfo: get<{ userId: Id }, UserProfile, void>('/api/v2/userinfo/:userId', {
    hideLoading: true,
    from: ({ userId }) => ({ params: { userId: Number(userId) } }),
  }),
  getImpressionList: get<Id, ImpressionEntry[], void>('/api/v2/userinfo/impression/:userId', {
    hideLoading: true,
    from: (userId) => ({ params: { userId } }),
  }),
  userevaluate: post<EvaluationQuery, UserEvaluationList>('/api/v2/userevaluate'),
  /** Follows the user, or stops following. */
  follow: post<FollowToggle, FollowState>('/api/v2/user/follow'),
  /** Users who follow the signed-in user. */
  getFollowsList: post<FollowQuery, FollowEntry[]>('/api/v2/user/followsList', { hideLoading: true }),
  /** Users whom the signed-in user follows. */
  getAttentionList: post<FollowQuery, FollowEntry[]>('/api/v2/user/followingList', { hideLoading: true }),
  /** Returns Unix seconds. */
  getLastLogin: get<{ userId: Id }, number, void>('/api/v2/lastLogin/:userId', { from: ({ userId }) => ({ params: { userId } }) }),
  blackTargetUser: post<{ black: boolean; toUserId: number }>('/api/v2/userToUser/blackTargetUser'),
  userInfoUpdateProfile: post<ProfileUpdate>('/api/v2/user/userInfoUpdateProfile'),
  getWelcomeWord: get<void, WelcomeWord[]>('/api/v2/user/welcomeWord'),
  setWelcomeWord: post<WelcomeWordUpdate>('/api/v2/user/welcomeWord'),
  getUserTmpFriendsList: get<{ pageNumber: number; pageSize: number }, FavouriteContacts>('/api/v2/userToUser/favoriteList', {
    hideLoading: true,
  }),
  setUserTmpFriends: post<{ toUserId: number }>('/api/v2/userToUser/favoriteUser'),
  deleteUserTmpFriends: del<{ toUserId: number }>('/api/v2/userToUser/:toUserId', {
    from: (contact) => ({ params: { toUserId: contact.toUserId }, data: contact }),
  }),

  // Identity and contracts
  /** Returns the id that the device's face verification needs. */
  getCertifyId: post<CertifyStart, string>('/api/v2/user/certifyId'),
  getCertifyResult: post<void, CertifyResult>('/api/v2/user/certifyResult', { hideLoading: true }),
  /** Returns the URL where the buyer signs the entrustment contract; empty once signed. */
  verifyFascUrl: post<void, string>('/api/v2/user/verifyFascUrl'),
  /** Returns the URL where the user signs the offer contract; empty once signed. */
  verifyQuotecUrl: post<void, string>('/api/v2/user/isSignFascOfferContract'),

  // Sharing
  getShareResult: post<ShareLog>('/api/v2/user/shareLog'),
  /** Shares a user's card cabinet in chat groups. An empty `cabinetGroupId` shares all cards. */
  shareUserInfo: post<{ shareUserId: string; targetTidS: string[]; cabinetGroupId: string }>('/api/v2/user/shareUserInfo'),
  /** Returns a text for the link to the shared post. */
  shareNotetoWx: get<{ notesId: Id }, string, void>('/wx/notes/:notesId', { from: ({ notesId }) => ({ params: { notesId } }) }),
  shareNotetoGroup: post<{ targetTidS: string[]; notesId: Id }>('/api/v2/user/shareNotesId'),

  // Saved searches
  getUserSubSearchTag: get<void, SavedSearch[]>('/api/v2/user/getUserSaveSearchTag', { hideLoading: true }),
  postUserSaveSearchTag: post<NewSavedSearch, SavedSearch>('/api/v2/user/postUserSaveSearchTag'),
  delUserSaveSearchTag: del<{ ids: number[] }>('/api/v2/user/delUserSaveSearchTag'),
  putUserSaveSearchTagNotice: put<Current<SavedSearchNotice>>('/api/v2/user/putUserSaveSearchTagNotice'),

  // Invoices for a broker's commission
  agentInvoiceList: post<{ pageNum: number; pageSize: number }, AgentInvoicePage>('/api/v2/user/agentInvoice/list'),
  agentInvoiceSubmit: post<InvoiceSubmitRequest>('/api/v2/user/agentInvoice/submit'),
}

/** Signs out on the server only. The caller clears the data on the device. */
export const userLogout = post('/api/v1/user/logout')
