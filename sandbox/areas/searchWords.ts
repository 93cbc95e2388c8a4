/*
 * Answers requests for a user's remembered search words with fixed hot tags, and for forgetting
 * such words.
 */
import { cardApi } from '@/serve/card'
import { requireUser } from '../accounts'
import { answer } from '../answer'
import { forgetWords, wordsOf } from '../searchWords'

const hotTags = ['新秀 签字', 'PSA 10', '宝可梦', 'BGS 9.5 篮球', '球衣 签字 25编'].map((Tag, n) => ({ id: n + 1, Tag }))

// Without a signed-in user only hot tags appear.
answer(cardApi.getSearchHistoryTag, ({ userId }) => ({ userSearchTag: userId ? wordsOf(userId) : [], hotTags }))
answer(cardApi.delSearchHistoryTag, (request) => forgetWords(requireUser(request).userId, request.data.tagId))
