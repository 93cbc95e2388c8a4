/*
 * Holds an editable copy of the user's tags for a page and passes each edit on to be saved. The
 * list starts from the user store and is replaced by the loaded settings when the page is shown.
 * Edits put a new array in place first, then hand the new and previous lists to a save function;
 * pending saves are flushed when the page is hidden or the network changes.
 */
import { ref } from 'vue'
import { useEvent } from '@/platform/events'
import { usePage } from '@/platform/pages'
import type { PreferenceTag } from '@/serve/user'
import { flushPersonalConfig, loadPersonalConfig, saveTags, saveTagsSoon } from '@/services/personalConfig'
import { useUserStore } from '@/store/user'
import { isSignedIn } from '@/utils/account'

const copy = (tags: readonly PreferenceTag[]) => tags.map((tag) => ({ ...tag }))

/** The user's tags. Changes show at once and are saved in the background. */
export function usePreferences() {
  const tags = ref(copy(useUserStore().auctionTags))

  async function load() {
    if (!isSignedIn()) return
    const settings = await loadPersonalConfig()
    // Without settings the tags already on screen stay.
    if (settings) tags.value = copy(settings.tags)
  }

  function change(changed: PreferenceTag[], save: (tags: PreferenceTag[], before: PreferenceTag[]) => unknown) {
    // Stays intact as the previous state, because edits build new arrays instead of mutating this
    // one.
    const before = tags.value
    tags.value = changed
    void save(changed, before)
  }

  const page = usePage()
  page.onShow(() => void load())
  page.onHide(() => void flushPersonalConfig())
  useEvent('networkChange', () => void flushPersonalConfig())
  useEvent('accountReset', () => (tags.value = []))

  return {
    tags,
    toggle: (index: number) =>
      change(
        tags.value.map((tag, at) => (at === index ? { ...tag, checked: !tag.checked } : tag)),
        saveTagsSoon,
      ),
    remove: (index: number) =>
      change(
        tags.value.filter((_, at) => at !== index),
        saveTagsSoon,
      ),
    rename: (index: number, name: string) =>
      change(
        tags.value.map((tag, at) => (at === index ? { ...tag, name } : tag)),
        saveTags,
      ),
    add: (name: string) => change([{ name, checked: true }, ...tags.value], saveTags),
    clear: () => change([], saveTags),
  }
}
