/** Older browsers know full screen under a name of their own. */
type PrefixedDocument = Document & {
  webkitFullscreenElement?: Element
  webkitExitFullscreen?: () => Promise<void>
}
type PrefixedElement = HTMLElement & { webkitRequestFullscreen?: () => Promise<void> }

export function isFullscreen(): boolean {
  const page: PrefixedDocument = document
  return Boolean(page.fullscreenElement ?? page.webkitFullscreenElement)
}

/** Leaves full screen, or fills it with the element. False when the browser cannot or will not. */
export async function toggleFullscreen(element: PrefixedElement): Promise<boolean> {
  const page: PrefixedDocument = document
  try {
    if (isFullscreen()) await (page.exitFullscreen ?? page.webkitExitFullscreen).call(page)
    else await (element.requestFullscreen ?? element.webkitRequestFullscreen).call(element)
    return true
  } catch {
    return false
  }
}
