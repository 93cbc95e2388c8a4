/*
 * Checks which mentions force a push, and that the payload names the chat to open.
 */
import { expect, test } from 'vitest'
import { createPushInfo } from './pushInfo'

/**
 * `ait_all` outweighs the account beside it: the list becomes the marker instead of JSON.
 */
const everybody = JSON.stringify({ yxAitMsg: { ait_all: {}, '10002': {} } })

test.each([
  { name: 'a text to one person', ext: undefined, force: false, ids: '[]' },
  { name: 'a reply without mentions', ext: '{"yxReplyMsg":{}}', force: false, ids: '[]' },
  { name: 'two mentioned members', ext: '{"yxAitMsg":{"10002":{},"10003":{}}}', force: true, ids: '["10002","10003"]' },
  { name: 'everybody mentioned', ext: everybody, force: true, ids: '#%@all@%#' },
])('$name', ({ ext, force, ids }) => {
  const info = createPushInfo({ to: '10002', scene: 'p2p', ext }, '在吗')
  expect(info).toMatchObject({ needForcePush: force, forcePushIDsList: ids, pushContent: '在吗', forcePushContent: '在吗' })
  const payload = JSON.parse(info.pushPayload ?? '')
  const chat = { sessionId: '10002', sessionType: 'p2p' }
  // The chat appears three times: among other top-level fields, as an object, and as JSON text
  // that needs a second parse.
  expect([payload, payload.oppoField.action_parameters, JSON.parse(payload.hwField.androidConfig.data)]).toEqual([
    expect.objectContaining(chat),
    chat,
    chat,
  ])
})
