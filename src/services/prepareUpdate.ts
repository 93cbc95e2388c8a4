import { copy } from '@/platform/copy'
import { toast } from '@/platform/dialogs'
import { isUnanswered, type Current, type Reply } from '@/serve/operation'
import { mergeChange } from '@/utils/mergeChange'

interface Change<Stored extends object, Fields extends object, Body> {
  /** The record that the form was filled with. Pass the same object at each save of this form. */
  before: Stored
  /** Loads the current record. */
  read: () => Reply<Stored>
  /** Picks the form's fields from a record. Values that belong together must be one field. */
  toFields: (stored: Stored) => Fields
  /** The form's fields with the user's changes. */
  editedFields: Fields
  /** Creates the request body. */
  toBody: (fields: Fields) => Body
  /** Toasts for a record that no longer exists (`goneText`) and for a missing response (`noResponseText`). Empty: no toast. */
  goneText?: string
  noResponseText?: string
}

/**
 * The form's fields at each save, by `before`. A save may have succeeded although its response was lost, so undoing a change
 * afterwards must count as a change too.
 */
const savedForms = new WeakMap<object, object[]>()

/** Values set by `setSavedFields`, by `before`. They replace the values of `before` in the comparison. */
const savedFields = new WeakMap<object, object>()

/** Replaces the fields that the next save of the form is compared with. */
export function setSavedFields<Fields extends object>(before: object, fields: Partial<Fields>) {
  savedFields.set(before, { ...savedFields.get(before), ...copy(fields) })
  for (const form of savedForms.get(before) ?? []) Object.assign(form, copy(fields))
}

/**
 * Call before saving changes to an existing record. The account's other phone or another person may have changed it since the
 * form was filled, so this loads the record again and applies only the user's changes. Returns an idempotent request body. Returns
 * undefined and shows a toast when the record can't be loaded: save nothing then.
 */
export async function prepareUpdate<Stored extends object, Fields extends object, Body>(
  change: Change<Stored, Fields, Body>,
): Promise<Current<Body> | undefined> {
  const { before, read, toFields, editedFields, toBody, goneText = '内容已不存在，无法保存', noResponseText = '网络异常，请重试' } = change
  const reply = await read()
  if (reply?.resultCode === 200 && reply.data) {
    const forms = [...((savedForms.get(before) ?? []) as Fields[]), copy(editedFields)]
    savedForms.set(before, forms)
    let [last, now] = [{ ...toFields(before), ...savedFields.get(before) }, toFields(reply.data)]
    for (const made of forms) [last, now] = [made, mergeChange(last, made, now)]
    return toBody(now) as Current<Body>
  }
  const text = isUnanswered(reply) ? noResponseText : reply?.resultCode === 200 ? goneText : ''
  if (text) toast(text)
  return undefined
}

/** Marks a body that was composed from scratch and may replace the whole record. */
export const replaceAll = <Body>(body: Body) => body as Current<Body>
