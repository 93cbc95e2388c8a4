import type { Fault, LoggedRequest } from '../sandbox/controls'

/** The controls of a running sandbox. */
export class Sandbox {
  /** Parts of addresses with simulated faults. Errors that the browser logs about them don't fail the walk. */
  readonly expectedErrors: string[] = []

  constructor(readonly url: string) {}

  private async send<T>(control: string, body?: object): Promise<T> {
    const reply = await fetch(`${this.url}/sandbox/${control}`, {
      method: body ? 'POST' : 'GET',
      headers: { 'content-type': 'application/json' },
      body: body && JSON.stringify(body),
    })
    if (!reply.ok) throw new Error(`sandbox/${control}: ${await reply.text()}`)
    return reply.json() as Promise<T>
  }

  async reset() {
    this.expectedErrors.length = 0
    await this.send('reset', {})
  }

  /** The app's requests, oldest first. `path`: only addresses that contain this text. */
  async requests(path = ''): Promise<LoggedRequest[]> {
    return (await this.send<LoggedRequest[]>('requests')).filter((request) => request.path.includes(path))
  }

  async fault(fault: Fault) {
    this.expectedErrors.push(fault.path === 'socket' ? '/socket/' : fault.path.replace(/[:*].*/, ''))
    await this.send('faults', fault)
  }

  clearFaults = () => this.send('faults', {})
  /** Sets the difference between the server's clock and the true time, in ms. */
  setClock = (offset: number) => this.send('clock', { offset })

  /** Performs an action as another user: `act(seller, 'accept offer', { offerId })`. */
  act<Result>(userId: number, action: string, fields: object = {}) {
    return this.send<Result>('act', { ...fields, as: userId, do: action })
  }
}
