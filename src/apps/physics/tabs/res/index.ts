import './style.css'
import { toolList } from '../../../../kit/tool-list.ts'
import { defineTab } from '../../kit/lab.ts'
import { decodingSection, encodingSection } from './color-code.ts'
import { networkSection } from './networks.ts'
import { FIELDS } from './settings.ts'

export default defineTab('resistencias', FIELDS, (lab) => ({
  content: toolList({
    Colores: decodingSection(lab),
    'Valor a bandas': encodingSection(lab),
    'Serie y paralelo': networkSection(lab),
  }),
  // Each section follows its own fields, so Enter must not scroll to another's answer.
  compute: undefined,
}))
