import { getStorage, setStorage, signInKey } from '@/platform/storage'

/** What a sign-in leaves on the device, and every end of one takes away. */
export const signInKeys = ['token', 'refreshToken', 'lastRefreshed', 'userInfo', 'userCardInfo', 'userId', 'IMToken']

/** Somebody is signed in on this device; the server may still think otherwise. */
export const isSignedIn = (): boolean => Boolean(getStorage<string>('token'))

/** Under which the device remembers something for a person; empty while nobody is signed in. */
export const ownKey = () => String(getStorage<number | string>('userId') ?? '')

interface TokenOwner {
  signIn?: string
  userId: number
}

/** Keeps whose the server says the present token is. */
export function claimToken(userId: number) {
  setStorage('userId', userId)
  setStorage('tokenOwner', { signIn: getStorage(signInKey), userId } satisfies TokenOwner)
}

/** Where nobody was told whose the token is, the id beside it has to do. */
export function isTokenOf(userId: number): boolean {
  const owner = getStorage<TokenOwner>('tokenOwner')
  return !owner || (owner.signIn === getStorage(signInKey) && owner.userId === userId)
}

/** 0 when nobody is signed in. */
export const currentUserId = (): number => (isSignedIn() ? Number(getStorage('userId')) || 0 : 0)

/** Ids travel as numbers and as texts. Nobody signed in is no user without an id either. */
export function isMe(id: unknown): boolean {
  const me = currentUserId()
  return me !== 0 && (typeof id === 'number' || typeof id === 'string') && Number(id) === me
}
