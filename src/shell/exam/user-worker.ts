import { examController } from './controller.ts'

/**
 * Starts a worker that runs the user's programs. While an exam locks the network, it starts from a script of this
 * page's own making: the browser then holds it, and all that it loads, to the page's policy, which lets no request of
 * any kind leave for another site.
 */
export function startUserWorker(script: string, name: string): Worker {
  const options = { type: 'module', name } as const
  if (examController.allowsNetwork()) return new Worker(script, options)
  const source = `import ${JSON.stringify(new URL(script, location.href).href)}`
  return new Worker(URL.createObjectURL(new Blob([source], { type: 'text/javascript' })), options)
}
