import './style.css'
import { defineTab } from '../../kit/lab.ts'
import { decodingSection, encodingSection } from './color-code.ts'
import { networkSection } from './networks.ts'
import { FIELDS } from './settings.ts'

export default defineTab('resistencias', FIELDS, (lab) => {
  const [decoding, encoding, network] = [decodingSection(lab), encodingSection(lab), networkSection(lab)]
  // Each section follows its own fields, so Enter must not scroll to another's answer.
  return {
    content: [decoding, encoding, network],
    compute: undefined,
  }
})
