import { promisifyRequest, type UseStore } from 'idb-keyval'

// iPhones kill the database process when memory runs low, mostly while the app is in the background. The page can
// then no longer open any database, and sign-in and unsent messages would be lost. A newly created frame still can,
// so databases are opened through one.

let frame: HTMLIFrameElement | undefined

function renewFrame() {
  frame?.remove()
  frame = document.createElement('iframe')
  frame.hidden = true
  document.documentElement.append(frame)
}

function request(name: string, table: string): Promise<IDBDatabase> {
  const opening = (frame?.contentWindow?.indexedDB ?? indexedDB).open(name)
  opening.addEventListener('upgradeneeded', () => void opening.result.createObjectStore(table))
  return promisifyRequest(opening)
}

async function connect(name: string, table: string) {
  try {
    return await request(name, table)
  } catch {
    renewFrame()
    return request(name, table)
  }
}

/** Replaces the library's `createStore`, which never reconnects. */
export function openDatabase(name: string, table: string): UseStore {
  let connection: Promise<IDBDatabase> | undefined
  const forget = () => void (connection = undefined)
  function getConnection() {
    if (connection) return connection
    connection = connect(name, table)
    connection.then((database) => database.addEventListener('close', forget), forget)
    return connection
  }
  return async (mode, use) => {
    const database = await getConnection()
    let transaction: IDBTransaction
    try {
      transaction = database.transaction(table, mode)
    } catch {
      // The connection was closed without an event.
      forget()
      transaction = (await getConnection()).transaction(table, mode)
    }
    return use(transaction.objectStore(table))
  }
}
