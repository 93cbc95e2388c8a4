import 'fake-indexeddb/auto'
import { vi } from 'vitest'

// Work that waits for an idle moment would run after the end of the test.
vi.mock('@/platform/lazyCode', async (load) => ({ ...(await load<object>()), whenNetworkIdle: () => new Promise(() => undefined) }))
