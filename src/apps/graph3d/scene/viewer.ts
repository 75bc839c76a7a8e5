import {
  type Color,
  DirectionalLight,
  HemisphereLight,
  InstancedMesh,
  type Mesh,
  type MeshBasicMaterial,
  type Object3D,
  OrthographicCamera,
  PerspectiveCamera,
  Scene,
  Sprite,
  Vector3,
  WebGLRenderer,
} from 'three'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { createFrameLoop } from './frame-loop.ts'
import { attachOrbitGestures, type DragMode } from './gestures.ts'
import { partLabels } from './marks.ts'
import { cameraPlace, FIELD_OF_VIEW, limitView, type OrbitView, viewBetween } from './orbit.ts'

export type OrbitViewer = ReturnType<typeof createOrbitViewer>

interface ViewerOptions {
  view: OrbitView
  /** Told when the view has rested. */
  onViewChange(view: OrbitView): void
}

const [NEAR, FAR] = [0.05, 200]
const GLIDE_SECONDS = 0.45
const RADIANS_PER_SECOND = 0.45

/** A lit scene that is turned in the hand. Without WebGL everything works but the picture. */
export function createOrbitViewer(container: HTMLElement, { view: first, onViewChange }: ViewerOptions) {
  const canvas = h('canvas.g3d-canvas', {
    tabindex: 0,
    role: 'img',
    'aria-label': 'Gráfica 3D: arrastra para rotar, rueda para zoom, flechas para girar',
  })
  container.prepend(canvas)
  const renderer = createRenderer(canvas)
  const scene = createLitScene()
  const persp = new PerspectiveCamera(FIELD_OF_VIEW, 1, NEAR, FAR)
  const ortho = new OrthographicCamera(-1, 1, 1, -1, -50, FAR)
  const headlight = new DirectionalLight(0xffffff, 1.35)
  headlight.position.set(1, 1.5, 2)
  headlight.add(headlight.target)
  headlight.target.position.set(-1, -1.5, -2)

  const loop = createFrameLoop(draw)
  /** Released after the next picture: a shader that loses its last user is compiled anew for the next one. */
  const discarded: Object3D[] = []
  let camera: PerspectiveCamera | OrthographicCamera = persp
  let view = first
  let [width, height] = [1, 1]
  let mode: DragMode = 'rotate'
  let restTimer = 0
  let stopGlide = () => {}
  let stopTurning = () => {}

  function draw() {
    scene.updateMatrixWorld()
    partLabels(scene, camera, width, height)
    renderer?.render(scene, camera)
    discarded.splice(0).forEach(release)
  }

  function apply(next: OrbitView) {
    view = limitView(next)
    const aspect = width / height
    const { position, up, halfHeight: top } = cameraPlace(view, aspect)
    persp.aspect = aspect
    Object.assign(ortho, { top, bottom: -top, left: -top * aspect, right: top * aspect })
    camera.position.set(...position)
    camera.up.set(...up)
    camera.lookAt(...view.target)
    camera.updateProjectionMatrix()
    loop.request()
    clearTimeout(restTimer)
    restTimer = window.setTimeout(() => onViewChange(structuredClone(view)), 300)
  }

  function move(change: Partial<OrbitView>) {
    stopGlide()
    apply({ ...view, ...change })
  }
  const rotate = (dTheta: number, dPhi: number) => move({ theta: view.theta + dTheta, phi: view.phi + dPhi })
  const zoom = (factor: number) => move({ dist: view.dist * factor })
  /** By parts of the canvas's height, so that the scene follows a finger. */
  function pan(dx: number, dy: number) {
    const seen = 2 * cameraPlace(view, width / height).halfHeight
    const shift = new Vector3(-dx * seen, dy * seen, 0).applyQuaternion(camera.quaternion)
    move({ target: shift.add(new Vector3(...view.target)).toArray() })
  }

  function resize() {
    const { clientWidth, clientHeight } = container
    if (!clientWidth || !clientHeight || (clientWidth === width && clientHeight === height)) return
    ;[width, height] = [clientWidth, clientHeight]
    renderer?.setDrawingBufferSize(width, height, Math.min(2, devicePixelRatio))
    apply(view)
  }

  function setProjection(proj: 'persp' | 'ortho') {
    // A light shines only from a camera that is in the scene.
    camera.removeFromParent()
    camera = proj === 'ortho' ? ortho : persp
    scene.add(camera.add(headlight))
    apply(view)
  }

  setProjection('persp')
  attachOrbitGestures(canvas, { rotate, zoom, pan, mode: () => mode, hold: () => stopGlide() })
  canvas.addEventListener('webglcontextrestored', loop.request)

  return {
    ...{ canvas, rotate, zoom, pan, resize, setProjection },
    canDraw: Boolean(renderer),
    addTicker: loop.addTicker,
    setPaused: loop.setPaused,
    /** The shorter side of the canvas, in CSS pixels. */
    size: () => Math.min(width, height),

    /** Takes one object out of the scene for good and puts another in. Either may be missing. */
    replace(old: Object3D | undefined, next?: Object3D) {
      if (old) discarded.push(old.removeFromParent())
      if (loop.isPaused()) discarded.splice(0).forEach(release)
      if (next) scene.add(next)
      loop.request()
    },
    setBackground(color: Color) {
      scene.background = color
      loop.request()
    },
    /** Glides there. */
    setView(to: OrbitView) {
      const from = view
      let k = 0
      stopGlide()
      stopGlide = loop.addTicker((dt) => {
        k = Math.min(1, k + dt / GLIDE_SECONDS)
        apply(viewBetween(from, to, k))
        return k < 1
      })
    },
    mode: () => mode,
    setMode(next: DragMode) {
      mode = next
      canvas.dataset.mode = next
    },
    setAutoRotate(isOn: boolean) {
      stopTurning()
      if (!isOn) return
      stopTurning = loop.addTicker((dt) => {
        apply({ ...view, theta: view.theta + RADIANS_PER_SECOND * dt })
        return true
      })
    },
    /** The picture as a PNG data URL. It is not kept between frames, so it is drawn first. */
    snapshot(): string {
      draw()
      return canvas.toDataURL('image/png')
    },
  }
}

function createRenderer(canvas: HTMLCanvasElement): WebGLRenderer | null {
  const context = canvas.getContext('webgl2', { antialias: true, alpha: false })
  if (!context) return null
  const renderer = new WebGLRenderer({ canvas, context })
  renderer.localClippingEnabled = true
  // Asking for a shader's log makes the page wait for the graphics card.
  renderer.debug.checkShaderErrors = import.meta.env.DEV
  return renderer
}

function createLitScene(): Scene {
  const sky = new HemisphereLight(0xffffff, 0xffffff, 1.5)
  sky.groundColor.setRGB(0.5, 0.5, 0.52)
  sky.position.set(0, 0, 1)
  const fill = new DirectionalLight(0xffffff, 0.45)
  fill.position.set(-3, -2, 4)
  return new Scene().add(sky, fill)
}

function release(root: Object3D) {
  root.traverse((object) => {
    const { geometry, material } = object as Partial<Mesh<Mesh['geometry'], MeshBasicMaterial>>
    // All sprites share one geometry.
    if (!(object instanceof Sprite)) geometry?.dispose()
    if (object instanceof InstancedMesh) object.dispose()
    material?.map?.dispose()
    material?.dispose()
  })
}
