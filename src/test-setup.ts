import 'fake-indexeddb/auto'
import { vi } from 'vitest'

// What waits for a quiet moment would outlive the test.
vi.mock('@/platform/later', async (load) => ({ ...(await load<object>()), whenQuiet: () => new Promise(() => undefined) }))
