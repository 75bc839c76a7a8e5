import type { Point3 } from '../../domain/geometry/space.ts'

/**
 * The solid that a closed outline sweeps when it turns by `angle` radians about the line y = k (`h` true) or x = k.
 * Less than a full turn leaves both ends closed.
 */
export function revolveMesh(
  profile: readonly (readonly [x: number, y: number])[],
  { h, k }: { h: boolean; k: number },
  angle: number,
  stepsPerTurn = 40,
): { v: Point3[]; f: number[][] } {
  const isFull = angle >= 2 * Math.PI - 1e-10
  const steps = Math.max(3, Math.round((angle * stepsPerTurn) / (2 * Math.PI)))
  const count = profile.length
  const v = Array.from({ length: isFull ? steps : steps + 1 }, (_, ring): Point3[] => {
    const [cos, sin] = [Math.cos((angle * ring) / steps), Math.sin((angle * ring) / steps)]
    return profile.map(([x, y]) =>
      h ? [x, k + (y - k) * cos, (y - k) * sin] : [k + (x - k) * cos, y, (x - k) * sin],
    )
  }).flat()

  const f: number[][] = []
  for (let step = 0; step < steps; step++) {
    const [from, to] = [step * count, (isFull ? (step + 1) % steps : step + 1) * count]
    for (let i = 0; i < count; i++) {
      const next = (i + 1) % count
      f.push([from + i, from + next, to + next, to + i])
    }
  }
  if (!isFull) for (const ring of [0, steps]) f.push(profile.map((_, i) => ring * count + i))
  return { v, f }
}
