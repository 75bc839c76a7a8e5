/*
 * Checks partLabels with three sprites of equal size, seen from z = 7. The first two overlap on
 * the screen although they are 3 apart in depth, and the higher renderOrder wins; the third stands
 * clear to the side.
 */
import { PerspectiveCamera, Scene, Sprite } from 'three'
import { expect, test } from 'vitest'
import { partLabels } from './marks.ts'

test('of two texts that touch on the screen the less important one is hidden, wherever they stand in space', () => {
  const camera = new PerspectiveCamera(30, 1)
  camera.position.set(0, 0, 7)
  const label = (x: number, z: number, renderOrder: number) => {
    const sprite = Object.assign(new Sprite(), { renderOrder })
    sprite.scale.set(0.3, 0.1, 1)
    sprite.position.set(x, 0, z)
    return sprite
  }
  const labels = [label(0.1, 0, 10), label(0, -3, 11), label(1, 0, 10)]
  const scene = new Scene().add(camera, ...labels)
  scene.updateMatrixWorld()
  partLabels(scene, camera, 600, 600)
  expect(labels.map(({ visible }) => visible)).toEqual([false, true, true])
})
