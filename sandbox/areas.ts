/*
 * Loads the sandbox's request handlers and compares them with the operations the client exports.
 * Importing an area lets it register its handlers in the shared `answers` list, so `loadAreas` has
 * to finish before `findUnanswered` gives a meaningful result. Both find modules by listing
 * folders, so a new file there needs no entry here.
 */
import { readdir } from 'node:fs/promises'
import type { Operation } from '@/serve/operation'
import { endpointOf, answers } from './answer'

const here = new URL('./', import.meta.url)

const listModules = async (folder: URL) =>
  (await readdir(folder)).filter((name) => /(?<!\.test)\.ts$/.test(name)).map((name) => new URL(name, folder))

/** Loads all areas. Returns the paths of those that fail, so that one broken area doesn't stop the others. */
export async function loadAreas(): Promise<string[]> {
  const files = [...(await listModules(new URL('areas/', here))), new URL('chat/index.ts', here)]
  const broken: string[] = []
  const load = (file: URL) =>
    import(file.href).catch((error) => {
      console.error(`${file.pathname} does not load:`, error)
      broken.push(file.pathname)
    })
  await Promise.all(files.map(load))
  return broken
}

type AnyOperation = Pick<Operation<unknown, unknown>, 'method' | 'path'>
const isOperation = (value: unknown): value is AnyOperation => typeof value === 'function' && 'method' in value && 'path' in value

/** Returns the client's operations without a handler, as "METHOD /path". */
export async function findUnanswered(): Promise<string[]> {
  const modules: object[] = await Promise.all((await listModules(new URL('../src/serve/', here))).map((file) => import(file.href)))
  const exported = modules.flatMap((module) => Object.values(module))
  // Operations are functions carrying `method` and `path`, exported directly or one level deep in
  // an object; deeper nesting isn't searched.
  const operations = exported.flatMap((value) => (typeof value === 'object' && value ? Object.values(value) : [value])).filter(isOperation)
  const answered = new Set(answers.map(endpointOf))
  // Parameter names don't matter here: `/notes/:id` counts as answered by `/notes/:notesId`.
  const missing = operations.filter((operation) => !answered.has(endpointOf(operation)))
  return [...new Set(missing.map(({ method, path }) => `${method} ${path}`))].sort()
}
