import type { ListedPerson } from '@/serve/user'

/** How a broker is marked: by the sign of the trade, by the own level, or by the level of one whom the user has hidden. */
export type BrokerMark = 'sign' | 'level' | 'hiddenLevel'

export interface Mark {
  /** Name of the picture. */
  picture: string
  label: string
}

function markBroker(level: number, by: BrokerMark): Mark | undefined {
  if (by === 'sign') return { picture: 'manager', label: '经纪人' }
  if (level > 5) return undefined
  return { picture: `${by === 'level' ? 'agent' : 'agentBlack'}-${level}`, label: `${level}级经纪人` }
}

/** What marks a person's picture, the most important first: brokers, then card shops, then verified users. */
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
