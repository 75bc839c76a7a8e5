import type { Tree } from '../../tree/tree.ts'
import { numericText, readNumeric } from '../preprocess.ts'

/** The names between the parentheses of a function definition. */
export const splitParameters = (text: string) =>
  text
    .split(',')
    .map((param) => param.trim())
    .filter(Boolean)

export interface Definition {
  text: string
  params?: string[]
  /** Where a variable stands among the others: it sees only those before it. */
  place: number
}

/** The user's definitions, read from their texts when a line needs them. */
export class Definitions {
  private readonly known = new Map<string, Definition>()

  constructor(scope: Record<string, string>) {
    Object.entries(scope).forEach(([key, text], place) => {
      const [, name = key, parameters] = /^([^(]+)\((.*)\)$/.exec(key) ?? []
      this.known.set(name, {
        text,
        place,
        ...(parameters !== undefined && { params: splitParameters(parameters) }),
      })
    })
  }

  get(name: string): Definition | undefined {
    return this.known.get(name)
  }

  names(): string[] {
    return [...this.known.keys()]
  }

  preprocess(text: string, variables?: string[], functions?: string[]): string {
    return numericText(this.read(text, variables, functions))
  }

  read(text: string, variables: string[] = [], functions: string[] = []): Tree {
    const ofKind = (isFunction: boolean) =>
      [...this.known].filter(([, { params }]) => Boolean(params) === isFunction).map(([name]) => name)
    const free = [...ofKind(false), ...variables]
    return readNumeric(text, {
      vars: free,
      functions: [...ofKind(true), ...functions].filter((name) => !free.includes(name)),
    })
  }
}
