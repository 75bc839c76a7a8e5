import { attempt } from '../records/storage.ts'
import { translate } from '../texts.ts'

/**
 * Refuses, for the rest of the page's life, every request that would leave for another site. Workers are not affected;
 * the embedded Python comes from the page's own site.
 */
export function installNetworkBlock(): void {
  const demand = (address: string | URL) => {
    if (!staysHere(address)) throw new TypeError(translate('exam.netBlocked'))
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

const staysHere = (address: string | URL) =>
  attempt(() => {
    const { protocol, origin } = new URL(address, location.href)
    return protocol === 'data:' || origin === location.origin
  }, false)
