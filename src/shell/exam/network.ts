import { translate } from '../texts.ts'

/** Sites that an exam lets through besides the page's own; the embedded Python comes from the page's own site. */
const NETWORK_ALLOW_HOSTS: readonly string[] = []

/** Whether a request may leave the page while an exam locks the network. */
export function allowsRequest(address: string | URL, page = new URL(location.href)): boolean {
  const target = parse(String(address), page)
  if (!target) return false
  return (
    target.protocol === 'data:' ||
    target.origin === page.origin ||
    NETWORK_ALLOW_HOSTS.includes(target.hostname)
  )
}

/** Refuses, for the rest of the page's life, every request that an exam does not allow. Workers are not affected. */
export function installNetworkBlock(): void {
  const refused = () => new TypeError(translate('exam.netBlocked'))
  const demand = (address: string | URL) => {
    if (!allowsRequest(address)) throw refused()
  }

  const request = window.fetch
  window.fetch = async (input, init) => {
    demand(input instanceof Request ? input.url : input)
    return request.call(window, input, init)
  }

  const open = XMLHttpRequest.prototype.open
  XMLHttpRequest.prototype.open = function (this: XMLHttpRequest, ...call: unknown[]) {
    demand(call[1] as string | URL)
    return open.apply(this, call as Parameters<typeof open>)
  }

  for (const name of ['WebSocket', 'EventSource'] as const) {
    const Original = window[name]
    if (!Original) continue
    Object.assign(window, {
      [name]: new Proxy(Original, {
        construct(target, call) {
          demand(call[0])
          return Reflect.construct(target, call)
        },
      }),
    })
  }
}

function parse(address: string, page: URL): URL | null {
  try {
    return new URL(address, page)
  } catch {
    return null
  }
}
