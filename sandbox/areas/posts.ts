/*
 * Serves a fixed set of posts about cards, built from `seeds` into a map by post id. Lists,
 * details, likes and shares work on the same `Post` objects, so a like shows up in the next list
 * or detail. The bodies are HTML put together by small helpers, with a placeholder for the picture
 * base that is filled in only when a detail is requested. Posts can be read without `requireUser`,
 * but liking and sharing to groups need it.
 */
import { cardApi } from '@/serve/card'
import { userApi } from '@/serve/user'
import { MessageCode } from '@/utils/cardData'
import { broker, memberIds, requireUser, seller } from '../accounts'
import { answer, cutPage, fail, state } from '../answer'
import { postCustomMessage } from '../chat'
import { describePerson, follows, profileOf } from '../people'
import { cardPicture } from '../pictures'

// Posts about cards, with likes and sharing.

interface Post {
  notesId: number
  notesTitle: string
  userId: number
  converImgs: string
  /** HTML, with `{oss}` as the base URL of pictures. */
  content: string
  /** Initial number of likes, from users who have no account here. */
  others: number
  /**
   * Ids of the users who liked the post here. As a set it counts each user once, on top of
   * `others`.
   */
  likes: Set<number>
}

/**
 * Leaves `{oss}` in place, because the base URL depends on the origin of the request that later
 * reads the post.
 */
const picture = (key: string) => `<p><img src="{oss}/${key}"></p>`
const card = (n: number) => picture(cardPicture(n))
/**
 * Makes one paragraph for each argument. The words go in unescaped, so they may contain markup
 * such as `strong`.
 */
const text = (...paragraphs: string[]) => paragraphs.map((words) => `<p>${words}</p>`).join('')
const list = (...items: string[]) => `<ol>${items.map((words) => `<li>${words}</li>`).join('')}</ol>`
/**
 * Returns a bare key like `cardPicture`, without a base URL, so that either can serve as a cover.
 */
const banner = (n: number) => `userUpImage/banners/${n}.jpg`

/** Newest first. The content of each post starts with its cover and title. */
const seeds: [title: string, userId: number, cover: string, likes: number, body: string][] = [
  [
    '新秀签字怎么看真假：三处细节',
    seller,
    cardPicture(12),
    127,
    text('拿到一张签字卡，先别急着装砖。第一看笔迹的收尾，第二看墨水和卡面的交界，第三对照同年同系列的编号位置。') +
      `<h2>笔迹的收尾</h2>${text('手写的收笔总会轻下来，印刷的签名首尾一样重。斜着对光看，墨水会微微高出卡面。')}${card(8)}` +
      `<h2>墨水和卡面的交界</h2>${text('真迹的墨水在光面上会有<strong>细小的断点</strong>，放大后边缘不齐。贴纸签要看贴纸四边有没有翘起。')}` +
      `<h2>编号的位置</h2>${text('同一系列的编号总在同一处。拿不准时，先和已评级的卡对照，再决定要不要入手。')}`,
  ],
  [
    '周末卡展随拍',
    memberIds[2] ?? seller,
    cardPicture(31),
    18,
    // Contains scripts and styles that the client must remove.
    `<img src="{oss}/${cardPicture(32)}" onload="window.postScript = true" style="position:fixed;inset:0"><script>window.postScript = true</script>` +
      '<h2 style="position:fixed;top:0">现场人很多</h2><p onclick="window.postScript = true">带了三张去换，换回来两张更喜欢的。</p><a href="javascript:window.postScript = true">现场名单</a><iframe src="/"></iframe>' +
      '<img src="{oss}/missing.png" onerror="window.postScript = true"><img src="javascript:1"><ul><li>换出：两张新秀</li><li>换入：一张签字</li></ul>',
  ],
  [
    '送评之前，自己先过一遍',
    broker,
    banner(1),
    64,
    text('评级费不便宜，送之前先自查，能省下不少退回的卡。') +
      list('四角：放大十倍看有没有发白', '边线：对光转动，找断口', '卡面：侧光下看划痕和指纹', '居中：量左右、上下的边距') +
      card(17),
  ],
  [
    '第一次参加竞价，需要知道的事',
    broker,
    banner(2),
    203,
    text('保证金、代理出价、延时，这三个词弄明白了就不会慌。', '代理出价只要填一次心里的最高价，系统会按最小加价替你跟。'),
  ],
  [
    '开箱：一盒里出了两张编号',
    memberIds[6] ?? seller,
    cardPicture(44),
    35,
    text('第一包就有，手都在抖。') + card(45) + text('第二张是球衣卡，编号 43/75。'),
  ],
  [
    '卡砖、卡套、卡夹，怎么选',
    memberIds[1] ?? seller,
    cardPicture(26),
    88,
    text('日常翻看用软卡套加硬夹，长期存放用磁吸卡砖。', '厚卡先量厚度：35pt 是普通卡，130pt 以上多半是球衣卡。'),
  ],
  ['今晚八点上新：新秀签字专场', seller, banner(0), 41, text('二十张新秀签字，全部实物拍摄，当面验卡。') + card(5) + card(24)],
  [
    '我的第一张评级 10 分',
    memberIds[0] ?? seller,
    cardPicture(3),
    152,
    text('收了十年，第一张满分。盒子里抽出来就直接装套，连指纹都没留。'),
  ],
  [
    '球衣卡的布料，为什么颜色不一样',
    memberIds[4] ?? seller,
    cardPicture(38),
    27,
    text('多色布料来自号码和队徽的交界处，一件球衣上只有很少几块，所以更受欢迎。'),
  ],
  [
    '寄卡怎么包才不会折角',
    memberIds[8] ?? seller,
    cardPicture(9),
    96,
    list('软套加硬夹，用纸胶带封口', '两片硬纸板夹住，四边各留一厘米', '外面一层气泡袋，再装纸盒') +
      text('拍一段打包视频留底，双方都安心。'),
  ],
  ['同一张卡，三年的价格走了多远', broker, banner(3), 73, text('把三年里的成交按月排开，涨得最快的不是最贵的，而是存世量最少的。')],
  ['换卡记：南山客和我的一个下午', memberIds[7] ?? seller, cardPicture(21), 12, text('两个人摆了一桌子，最后一换一，谁也没补钱。')],
  [
    '老卡翻新？千万别',
    memberIds[9] ?? seller,
    cardPicture(33),
    58,
    text('清洗、压平、补色都算改动，评级时会被标注，价格只剩零头。保持原样就是最好的保养。'),
  ],
  [
    '请教：这个签字位置正常吗',
    memberIds[3] ?? seller,
    cardPicture(19),
    0,
    text('第一次收这个系列，签字偏左下，有没有收过同款的朋友帮忙看看？'),
  ],
]

/**
 * Ids follow the position in `seeds`, starting at 1, so moving a seed changes its id. The map
 * keeps insertion order, and the list relies on that to return the newest first.
 */
const posts = state(
  () =>
    new Map(
      seeds.map(([notesTitle, userId, converImgs, others, body], i): [number, Post] => {
        const content = `${picture(converImgs)}<h1>${notesTitle}</h1>${body}`
        // The set of likes is created inside the callback, so newly built state starts without
        // likes from accounts.
        return [i + 1, { notesId: i + 1, notesTitle, userId, converImgs, content, others, likes: new Set() }]
      }),
    ),
)

/**
 * `Number` lets ids arrive as strings from the URL or as numbers from the body. Text that isn't a
 * number becomes NaN, matches no post and fails like an unknown id.
 */
const findPost = (notesId: unknown) => posts.get(Number(notesId)) ?? fail(500, '该帖子不存在或已被删除')
/**
 * A post with 127 initial likes and one like from an account counts 128.
 */
const countLikes = ({ others, likes }: Post) => others + likes.size

/**
 * The author's fields are spread first, so the post's own fields win where names coincide.
 * `isLike` depends on the viewer, so the result can't be shared between users.
 */
const describePost = (post: Post, viewer: number) => ({
  ...describePerson(post.userId),
  notesId: post.notesId,
  notesTitle: post.notesTitle,
  converImgs: post.converImgs,
  userId: post.userId,
  isLike: post.likes.has(viewer),
  notesLikeCount: countLikes(post),
})

// The page is cut before the posts are described, so authors are looked up only for the posts
// returned. The content is left out here and comes with the detail.
answer(cardApi.getNotesList, ({ data, userId }) => cutPage([...posts.values()], data).map((post) => describePost(post, userId)))

// Works on a copy of the text: `replaceAll` returns a new string and the stored post keeps its
// placeholders for requests from another origin. A body can hold several pictures, so replacing
// just the first match would leave broken ones.
answer(cardApi.getNotesDetail, ({ params, userId, origin }) => {
  const post = findPost(params.notesId)
  return {
    ...describePost(post, userId),
    content: post.content.replaceAll('{oss}', `${origin}/oss`),
    ipRegion: profileOf(post.userId)?.ipRegion,
    isFollow: follows.has(`${userId} ${post.userId}`),
  }
})

answer(cardApi.praiseNotes, (request) => {
  const { userId } = requireUser(request)
  const post = findPost(request.data.notesId)
  // `delete` returns true if the like was there, so one call both tests and removes it. Only when
  // there was nothing to remove is the like added. Starting from 127, the first call returns 128
  // and the second 127.
  if (!post.likes.delete(userId)) post.likes.add(userId)
  return countLikes(post)
})

// Looks the post up merely to fail for an unknown id; the answer is the id as a string.
answer(userApi.shareNotetoWx, ({ params }) => String(findPost(params.notesId).notesId))

answer(userApi.shareNotetoGroup, (request) => {
  const { userId } = requireUser(request)
  // The post's `userId` is renamed to `author` to keep it apart from the sender. The lookup comes
  // before the loop, so an unknown post sends no message at all.
  const { notesId, notesTitle: title, converImgs: imgs, userId: author } = findPost(request.data.notesId)
  const data = { notesId, jsonData: JSON.stringify(describePerson(author)), cardInfo: [{ title, imgs }] }
  // Sends one message for each target group, with the same `data`. The sender is the user who
  // shares, while `jsonData` describes the author of the post.
  for (const to of request.data.targetTidS)
    postCustomMessage({ from: userId, to, scene: 'team', msgType: MessageCode.post, data, pushContent: '分享了一篇帖子' })
})
