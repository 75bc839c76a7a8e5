/*
 * Times two heavy drawings of the complex number app: colouring a domain and bending the polar
 * grid. The buffer and the compiled functions are made once, outside the timed functions, so
 * allocating and parsing are not measured.
 */
import { runAtOnce } from '../../engines/slices.ts'
import { compileZFunction } from '../../kit/complex/compile.ts'
import { gridFamilies, mapPolylines } from './mathematics/conformal-map.ts'
import { paintDomainImage } from './mathematics/domain-coloring.ts'

/**
 * Four bytes a pixel make 2 160 000. Repeated runs overwrite the same buffer.
 */
const image = { data: new Uint8ClampedArray(4 * 900 * 600), width: 900, height: 600 }
const quotient = compileZFunction('(z^2-1)(z-2-i)^2/(z^2+2+2i)')
const wild = compileZFunction('e^(1/z)')

export default {
  'colouring 900 × 600 pixels, all slices together': () =>
    runAtOnce(paintDomainImage(image, { xmin: -3, xmax: 3, ymin: -2, ymax: 2 }, quotient)),
  'the image of the polar grid under e^(1/z)': () =>
    gridFamilies('polar').map(({ pts }) => mapPolylines(pts, wild, 0.004)),
}
