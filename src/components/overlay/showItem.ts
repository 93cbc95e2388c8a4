/** Scrolls a sheet's list to one of its items, or to its top. `scrollIntoView` would scroll the whole app too: towards a sheet that is still on its way up. */
export function showItem(list: Element | null | undefined, item?: Element | null) {
  if (!list) return
  const [around, place] = [list, item].map((element) => element?.getBoundingClientRect())
  list.scrollTop = around && place ? list.scrollTop + place.top + place.height / 2 - around.top - around.height / 2 : 0
}
