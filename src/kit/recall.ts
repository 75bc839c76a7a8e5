/**
 * Lets the arrows up and down show in a line what was `sent` from it before, oldest first. Below the newest comes back what
 * was being written, and that may be an old text that somebody has changed.
 */
export function createRecall(line: { value: string }, sent: () => readonly string[]) {
  /** Of the text in the line, counted from the newest; −1 for none. */
  let place = -1
  let shown = ''
  let written = ''

  const isUnderWay = () => place >= 0 && line.value === shown
  return {
    isUnderWay,
    /** The line has been sent. */
    end() {
      place = -1
    },
    /** Shows the text that is one older or newer. */
    step(by: 1 | -1): void {
      const texts = sent()
      if (!isUnderWay()) {
        if (by < 0 || !texts.length) return
        // Where a line keeps what is sent, that is the newest itself.
        const isSent = line.value.trim() === texts.at(-1)
        place = isSent ? 0 : -1
        written = isSent ? '' : line.value
      }
      place = Math.min(place + by, texts.length - 1)
      line.value = place < 0 ? written : texts.at(-1 - place)!
      shown = line.value
    },
  }
}
