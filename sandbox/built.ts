/*
 * Serves the files of a built client from a folder and keeps them in memory. The first request for
 * a path reads the file and compresses it if its type is suitable; later requests reuse that
 * result. Unreadable paths get a 404.
 */
import { readFile } from 'node:fs/promises'
import { extname, join, normalize } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import type { HttpBindings } from '@hono/node-server'
import type { Context } from 'hono'

export interface ClientEnv {
  Bindings: HttpBindings
}

/** Serves the client for paths that the sandbox doesn't handle. */
export type ServeClient = (c: Context<ClientEnv>) => Response | Promise<Response>

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
  '.mp3': 'audio/mpeg',
}
/**
 * The image, sound and font formats among the types are already compressed, so gzip would gain
 * little.
 */
const compressible = new Set(['.html', '.js', '.css', '.json', '.svg'])
const compress = promisify(gzip)

/** Serves a built client like a web server: compressed, and cached for ever if the file's name contains a hash. */
export function serveBuilt(folder: string): ServeClient {
  // Holds promises rather than bytes, so simultaneous requests for a file share one read. Changes
  // on disk after that read aren't noticed.
  const files = new Map<string, Promise<Uint8Array<ArrayBuffer> | undefined>>()
  const load = (path: string) => {
    const packed = compressible.has(extname(path))
    const file =
      files.get(path) ?? readFile(join(folder, path)).then(async (bytes) => new Uint8Array(packed ? await compress(bytes) : bytes))
    files.set(path, file)
    return file.catch(() => undefined)
  }
  return async (c) => {
    const path = c.req.path === '/' ? '/index.html' : normalize(decodeURIComponent(c.req.path))
    const bytes = await load(path)
    if (!bytes) return c.text('Not found', 404)
    // The folder decides about caching: only files in `/assets/` are kept for a year, and the rest
    // are checked again on each use.
    const headers: Record<string, string> = {
      'content-type': types[extname(path)] ?? 'application/octet-stream',
      'cache-control': path.startsWith('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
    }
    // Must use the same test as `load`, or the header wouldn't match the bytes.
    if (compressible.has(extname(path))) headers['content-encoding'] = 'gzip'
    return c.body(bytes, 200, headers)
  }
}
