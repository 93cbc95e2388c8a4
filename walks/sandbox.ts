import type { Fault, LoggedRequest } from '../sandbox/controls'

/** The controls of a running sandbox. */
export class Sandbox {
  /** Parts of addresses that were told to fail: what the browser logs about them is no fault of the app. */
  readonly troubled: string[] = []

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
    this.troubled.length = 0
    await this.send('reset', {})
  }

  /** What the app asked for, oldest first; `path` takes only requests to addresses with this part. */
  async requests(path = ''): Promise<LoggedRequest[]> {
    return (await this.send<LoggedRequest[]>('requests')).filter((request) => request.path.includes(path))
  }

  async fault(fault: Fault) {
    this.troubled.push(fault.path === 'socket' ? '/socket/' : fault.path.replace(/[:*].*/, ''))
    await this.send('faults', fault)
  }

  clearFaults = () => this.send('faults', {})
  /** Moves the server's clock, in ms from the true time. */
  setClock = (offset: number) => this.send('clock', { offset })

  /** The other side does something: `act(seller, 'accept offer', { offerId })`. */
  act<Result>(userId: number, deed: string, fields: object = {}) {
    return this.send<Result>('act', { ...fields, as: userId, do: deed })
  }
}
