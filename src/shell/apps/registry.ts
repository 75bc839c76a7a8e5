import type { AppPlugin } from './contract.ts'

/** Why an app may not be used now, in the user's words; null when it may. */
export type AppPolicy = (plugin: AppPlugin) => string | null

/** The apps that exist, in order of registration, and which of them the current policy blocks. */
export class AppRegistry {
  private readonly plugins = new Map<string, AppPlugin>()
  private policy: AppPolicy = () => null

  /** A second plugin with the same id takes the first one's place. */
  register(plugin: AppPlugin): void {
    if (!plugin?.id || typeof plugin.load !== 'function') {
      throw new Error(`[registry] plugin inválido: ${JSON.stringify(plugin?.id)}`)
    }
    if (this.plugins.has(plugin.id)) {
      console.warn(`[registry] el plugin "${plugin.id}" ya estaba registrado; se reemplaza.`)
    }
    this.plugins.set(plugin.id, plugin)
  }

  list(): AppPlugin[] {
    return [...this.plugins.values()]
  }

  get(id: string): AppPlugin | undefined {
    return this.plugins.get(id)
  }

  /** The apps that nothing blocks. */
  available(): AppPlugin[] {
    return this.list().filter((plugin) => !this.policy(plugin))
  }

  blockReason(id: string): string | null {
    const plugin = this.plugins.get(id)
    return plugin ? this.policy(plugin) : null
  }

  setPolicy(policy: AppPolicy): void {
    this.policy = policy
  }
}

export const appRegistry = new AppRegistry()
