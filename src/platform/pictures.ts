import { onNetworkChange } from './system'

/** Hides pictures that failed to load (see `base.css`), and reloads them when the network is back. */
export function retryBrokenPictures() {
  const mark = ({ type, target }: Event) => {
    if (target instanceof HTMLImageElement) target.toggleAttribute('data-broken', type === 'error')
  }
  document.addEventListener('error', mark, true)
  document.addEventListener('load', mark, true)
  onNetworkChange((isOnline) => {
    if (!isOnline) return
    for (const picture of document.querySelectorAll<HTMLImageElement>('img[data-broken]')) picture.setAttribute('src', picture.src)
  })
}
