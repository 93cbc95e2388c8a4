import { configApi } from '@/serve/config'
import { useUserStore } from '@/store/user'

let loading: Promise<void> | undefined

async function fetchConfiguration() {
  const reply = await configApi.appKVConfig()
  if (reply?.resultCode === 200 && reply.data) useUserStore().setAppKVConfig(reply.data)
}

/** What operators decide without a new release. What is known stays when it does not come. */
export const loadConfiguration = () => (loading ??= fetchConfiguration().finally(() => (loading = undefined)))
