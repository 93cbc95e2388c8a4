/** The colour of a bank's card: 1 blue, 2 red, 3 green, 4 orange, 5 violet. */
export type BankLogoGroup = 1 | 2 | 3 | 4 | 5

export const bankColours: Record<BankLogoGroup, string> = { 1: '#4c74e6', 2: '#e64c4c', 3: '#1a9166', 4: '#e3a139', 5: '#7c88dc' }

type Logo = [keyword: string, group: BankLogoGroup, picture: string]

/** The first keyword contained in the bank's name counts. 中国 comes last, because many other banks' names start with it. */
const logos: Logo[] = [
  ['建设', 1, 'jianshe'],
  ['浦东发展', 1, 'pufa'],
  ['兴业', 1, 'xingye'],
  ['交通', 1, 'jiaotong'],
  ['邯郸', 1, 'handan'],
  ['兰州', 1, 'lanzhou'],
  ['网商', 1, 'wangshang'],
  ['民生', 1, 'mingsheng'],
  ['渣打', 1, 'zhada'],
  ['上海', 1, 'shanghai'],
  ['招商', 2, 'zhanshang'],
  ['工商', 2, 'gongshang'],
  ['华夏', 2, 'huaxia'],
  ['广发', 2, 'guangfa'],
  ['中信', 2, 'zhongxin'],
  ['邮政', 3, 'youzheng'],
  ['农业', 3, 'nongye'],
  ['光大', 4, 'guanda'],
  ['平安', 4, 'pingan'],
  ['宁波', 4, 'ninbo'],
  ['中国', 2, 'zhongguo'],
]

export function matchBankLogo(bankName = ''): { group: BankLogoGroup; logo: string } {
  const [, group, picture] = logos.find(([keyword]) => bankName.includes(keyword)) ?? ['', 5, 'default-bank']
  return { group, logo: `/static/image/${picture}.png` }
}
