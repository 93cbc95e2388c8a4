import type { ListedPerson } from '@/serve/user'

/** The badge of a broker: a general sign, their level, or their level in grey because the user has hidden them. */
export type BrokerMark = 'sign' | 'level' | 'hiddenLevel'

export interface Mark {
  /** File name of the picture, without extension. */
  picture: string
  label: string
}

function markBroker(level: number, by: BrokerMark): Mark | undefined {
  if (by === 'sign') return { picture: 'manager', label: '经纪人' }
  if (level > 5) return undefined
  return { picture: `${by === 'level' ? 'agent' : 'agentBlack'}-${level}`, label: `${level}级经纪人` }
}

/** The badges of an avatar, the most important first: brokers, then card shops, then verified users. */
export function marksOf({ agentLevel = 0, shopVflag, blueVflag }: ListedPerson, by: BrokerMark = 'sign'): Mark[] {
  const broker = agentLevel > 0 ? markBroker(agentLevel, by) : undefined
  const verified =
    Number(shopVflag) > 0
      ? { picture: 'y-v', label: '认证卡社' }
      : Number(blueVflag) > 0
        ? { picture: 'b-v', label: '认证用户' }
        : undefined
  return [broker, verified].filter((mark) => mark !== undefined)
}
