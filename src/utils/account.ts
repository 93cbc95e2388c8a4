import { getStorage, setStorage, signInKey } from '@/platform/storage'

/** Storage keys that a sign-in writes. Every sign-out removes them. */
export const signInKeys = ['token', 'refreshToken', 'lastRefreshed', 'userInfo', 'userCardInfo', 'userId', 'IMToken']

/** True when a token is stored. The server may have revoked it. */
export const isSignedIn = (): boolean => Boolean(getStorage<string>('token'))

/** The user's id as a key for data stored per account. Empty when nobody is signed in. */
export const accountKey = () => String(getStorage<number | string>('userId') ?? '')

interface TokenOwner {
  signIn?: string
  userId: number
}

/** Stores which user the present token belongs to, as the server reported. */
export function storeTokenOwner(userId: number) {
  setStorage('userId', userId)
  setStorage('tokenOwner', { signIn: getStorage(signInKey), userId } satisfies TokenOwner)
}

/** Also true while the token's owner is unknown. */
export function isTokenOf(userId: number): boolean {
  const owner = getStorage<TokenOwner>('tokenOwner')
  return !owner || (owner.signIn === getStorage(signInKey) && owner.userId === userId)
}

/** 0 when nobody is signed in. */
export const currentUserId = (): number => (isSignedIn() ? Number(getStorage('userId')) || 0 : 0)

/** Compares numeric and text ids. Always false when nobody is signed in, also for a missing id. */
export function isMe(id: unknown): boolean {
  const me = currentUserId()
  return me !== 0 && (typeof id === 'number' || typeof id === 'string') && Number(id) === me
}
