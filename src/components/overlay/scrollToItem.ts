/**
 * Scrolls a sheet's list to an item, or to its top. `scrollIntoView` would also scroll the whole app while the sheet is still
 * opening.
 */
export function scrollToItem(list: Element | null | undefined, item?: Element | null) {
  if (!list) return
  const [around, place] = [list, item].map((element) => element?.getBoundingClientRect())
  list.scrollTop = around && place ? list.scrollTop + place.top + place.height / 2 - around.top - around.height / 2 : 0
}
