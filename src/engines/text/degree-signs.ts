/** A function's body, which is kept with (30*tvDeg) for 30°, as it was typed. */
export const withDegreeSigns = (body: string): string =>
  body.replace(/(?<!\w)\(([\w.]+)\*tvDeg\)/g, '$1°').replaceAll('*tvDeg', '°')
