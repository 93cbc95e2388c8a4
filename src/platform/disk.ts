import { promisifyRequest, type UseStore } from 'idb-keyval'

// iPhones end the server of all databases when they need its memory, mostly behind an app in the background. From then on
// that page reaches none: what it keeps would be gone with it, sign-in and unsent messages too. A frame made later does.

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

/** In place of the library's `createStore`, which ends with its connection. */
export function openDisk(name: string, table: string): UseStore {
  let connection: Promise<IDBDatabase> | undefined
  const forget = () => void (connection = undefined)
  function reach() {
    if (connection) return connection
    connection = connect(name, table)
    connection.then((database) => database.addEventListener('close', forget), forget)
    return connection
  }
  return async (mode, use) => {
    const database = await reach()
    let transaction: IDBTransaction
    try {
      transaction = database.transaction(table, mode)
    } catch {
      // It was closed without a word.
      forget()
      transaction = (await reach()).transaction(table, mode)
    }
    return use(transaction.objectStore(table))
  }
}
