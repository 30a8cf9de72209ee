/** Scrolls only as far as needed; with `center`, an element wholly out of view is centred. */
export function scrollIntoViewIfHidden(element: Element, center = false) {
  const observer = new IntersectionObserver(([entry]) => {
    observer.disconnect()
    if (!entry || entry.intersectionRatio >= 1) return
    const alignment = center && entry.intersectionRatio <= 0 ? 'center' : 'nearest'
    element.scrollIntoView({ block: alignment, inline: alignment })
  })
  observer.observe(element)
}
