import { copy } from '@/platform/copy'
import { toast } from '@/platform/dialogs'
import { isUnanswered, type Current, type Reply } from '@/serve/operation'
import { mergeChange } from '@/utils/mergeChange'

interface Change<Stored extends object, Fields extends object, Body> {
  /** The record that the form was filled with: the same object each time that this form is saved. */
  before: Stored
  /** How it stands now. */
  read: () => Reply<Stored>
  /** What a form shows of a record. What is only meant together is one field. */
  fill: (stored: Stored) => Fields
  /** What the user has made of it. */
  form: Fields
  /** What is sent. */
  body: (fields: Fields) => Body
  /** What the user reads when there is no such record any more; when there was no reply. Empty where the caller tells it. */
  gone?: string
  unread?: string
}

/**
 * What forms have made of a record so far, by the record. It may have been saved, though its reply got lost: what the user
 * takes back then is a change like any other.
 */
const earlier = new WeakMap<object, object[]>()

/** What forms have saved or taken over since they were filled, by the record. */
const known = new WeakMap<object, object>()

/** From here on the next save of the form compares with these fields, in place of what the record said when the form was filled. */
export function compareWith<Fields extends object>(before: object, fields: Partial<Fields>) {
  known.set(before, { ...known.get(before), ...copy(fields) })
  for (const form of earlier.get(before) ?? []) Object.assign(form, copy(fields))
}

/**
 * Before a record is saved that is there already: a form shows it as it was, and the account's other phone, or another
 * person, may have changed it since. Reads it anew, and puts in what the user has touched. Nothing when it can't be read:
 * the user has been told, and nothing may be written. The result may be sent twice without harm.
 */
export async function joinChange<Stored extends object, Fields extends object, Body>(
  change: Change<Stored, Fields, Body>,
): Promise<Current<Body> | undefined> {
  const { before, read, fill, form, body, gone = '内容已不存在，无法保存', unread = '网络异常，请重试' } = change
  const reply = await read()
  if (reply?.resultCode === 200 && reply.data) {
    const forms = [...((earlier.get(before) ?? []) as Fields[]), copy(form)]
    earlier.set(before, forms)
    let [last, now] = [{ ...fill(before), ...known.get(before) }, fill(reply.data)]
    for (const made of forms) [last, now] = [made, mergeChange(last, made, now)]
    return body(now) as Current<Body>
  }
  const word = isUnanswered(reply) ? unread : reply?.resultCode === 200 ? gone : ''
  if (word) toast(word)
  return undefined
}

/** What the user has put together anew, whatever stood there: none of it came from the record. */
export const replaceAll = <Body>(body: Body) => body as Current<Body>
