import { configApi } from '@/serve/config'
import { useUserStore } from '@/store/user'

let loading: Promise<void> | undefined

async function fetchConfiguration() {
  const reply = await configApi.appKVConfig()
  if (reply?.resultCode === 200 && reply.data) useUserStore().setAppKVConfig(reply.data)
}

/** Loads the settings that operators change without a release. After a failure, the known settings stay. */
export const loadConfiguration = () => (loading ??= fetchConfiguration().finally(() => (loading = undefined)))
