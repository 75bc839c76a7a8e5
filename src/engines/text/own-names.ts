import type { Takes } from '../tree/token.ts'

let userNames = new Set<string>()
let userFunctions: Record<string, Takes> = {}

/** Tells the names that the user has defined, so that C_1 or f are read as theirs. */
export function setUserFunctionNames(names: Iterable<string>): void {
  const heads = [...names].map((name) => /^([^(]+)(?:\((.*)\))?$/.exec(name.trim()) ?? [name, name])
  userNames = new Set(heads.map(([, name]) => name!.trim()))
  userFunctions = Object.fromEntries(
    heads.flatMap(([, name, params]) => (params === undefined ? [] : [[name, [params.split(',').length]]])),
  )
}

/** What the user has defined, for a reader of lines: f(2,5) has one value where f takes one. */
export const ownNames = () => ({
  names: [...userNames].filter((name) => !Object.hasOwn(userFunctions, name)),
  functions: userFunctions,
})

export function isUserName(name: string): boolean {
  return userNames.has(name)
}

/** Whether a name before a parenthesis is called; a small letter is a factor. */
export const isCallName = (name: string): boolean => name.length > 1 || /[A-Z]/.test(name) || isUserName(name)
