/*
 * Lets tests send requests straight to the operations and get the parsed JSON reply, signed in as
 * the sample user with the given phone number.
 */
import { accountOfPhone, createToken } from './accounts'
import { createOperations } from './operations'

// Calls the backend's handlers in tests, without a server. Import the areas first.

export function tokenOf(phone: string) {
  const account = accountOfPhone(phone)
  return account ? createToken(account) : ''
}

export function createTestBackend() {
  const operations = createOperations()
  return async (
    method: 'GET' | 'POST' | 'PUT' | 'DELETE',
    path: string,
    fields: object = {},
    phone = '13800000001',
    token = tokenOf(phone),
  ) => {
    // GET fields travel in the URL, so handlers receive them as strings; other methods keep
    // numbers and nesting as JSON.
    const query = method === 'GET' ? `?${new URLSearchParams(Object.entries(fields))}` : ''
    const body = method === 'GET' ? undefined : JSON.stringify(fields)
    return (await operations.request(path + query, { method, headers: { token, 'content-type': 'application/json' }, body })).json()
  }
}
