/**
 * What the oldest browsers lack of the functions that this program uses (vite.config.ts names them). Loaded before
 * everything else.
 */

// Safari before 17.4
Element.prototype.checkVisibility ??= function (this: Element) {
  return this.getClientRects().length > 0
}

// Safari on phones enlarges the page for a field with small letters, and leaves it so. There the limit holds for that
// alone; elsewhere it would take away the zoom by two fingers.
if (CSS.supports('-webkit-touch-callout', 'none')) {
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  if (viewport) viewport.content += ', maximum-scale=1'
}
