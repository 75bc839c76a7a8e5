import { ElementBuilder as h } from '../ui/dom.ts'

/**
 * The little Markdown that the manual is written in: headings, paragraphs, lists, rules, **strong** and *emphasis*.
 * Headings start at level three, below those of the panel.
 */
export function renderMiniMarkdown(text: string): HTMLElement[] {
  const blocks: HTMLElement[] = []
  let open: HTMLElement | undefined

  const add = (block: HTMLElement) => {
    blocks.push(block)
    open = undefined
  }
  const continued = (tag: 'p' | 'ul' | 'ol') => {
    if (open?.localName !== tag) {
      add(h(tag))
      open = blocks.at(-1)
    }
    return open!
  }

  for (const line of text
    .replaceAll('\r', '')
    .split('\n')
    .map((raw) => raw.trim())) {
    const heading = line.match(/^(#{1,3}) (.+)/)
    const bullet = line.match(/^[-*] (.+)/)
    const numbered = line.match(/^\d+\. (.+)/)
    if (!line) open = undefined
    else if (heading) add(h(`h${heading[1]!.length + 2}`, {}, renderInlineEmphasis(heading[2]!)))
    else if (/^-{3,}$/.test(line)) add(h('hr'))
    else if (bullet) continued('ul').append(h('li', {}, renderInlineEmphasis(bullet[1]!)))
    else if (numbered) continued('ol').append(h('li', {}, renderInlineEmphasis(numbered[1]!)))
    else {
      const paragraph = continued('p')
      if (paragraph.hasChildNodes()) paragraph.append(h('br'))
      paragraph.append(...renderInlineEmphasis(line))
    }
  }
  return blocks
}

function renderInlineEmphasis(line: string): (string | HTMLElement)[] {
  return line
    .split(/(\*\*[^*]+\*\*|\*[^*]+\*)/)
    .filter(Boolean)
    .map((piece) => {
      if (/^\*\*[^*]+\*\*$/.test(piece)) return h('strong', {}, piece.slice(2, -2))
      if (/^\*[^*]+\*$/.test(piece)) return h('em', {}, piece.slice(1, -1))
      return piece
    })
}
