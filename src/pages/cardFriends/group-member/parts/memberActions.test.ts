/*
 * Pins the texts and their order for seven pairs of viewer and member: an owner may appoint, a
 * manager acts on normal members alone, and rows of owners offer nothing.
 */
import { expect, test } from 'vitest'
import { groupRights, type GroupRole } from '@/components/group/members'
import { actionsFor } from './memberActions'

test.each<[GroupRole, GroupRole, boolean, string[]]>([
  ['owner', 'owner', false, []],
  ['owner', 'manager', false, ['移除管理', '禁言', '请他离开']],
  ['owner', 'normal', true, ['设为管理', '取消禁言', '请他离开']],
  ['manager', 'owner', false, []],
  ['manager', 'manager', false, []],
  ['manager', 'normal', false, ['禁言', '请他离开']],
  ['normal', 'normal', false, []],
])('for %s, the row of %s (muted: %s) offers %j', (viewer, type, mute, texts) => {
  expect(actionsFor(groupRights[viewer], { type, mute }).map(({ text }) => text)).toEqual(texts)
})
