/*
 * Times `VT.capitulos` on an emptied timeline, which makes it build the film.
 */
import './registered-apps.ts'
import { VT } from './timeline.ts'

export default {
  'tutorial: the list of chapters, from nothing (under 20 ms)'() {
    VT.escenas = []
    VT.capitulos()
  },
}
