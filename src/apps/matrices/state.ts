/*
 * Declares what the matrices app keeps: the current tab and view, the library of matrices, the
 * typed line with its answers, and a group of choices for each kind of work. The schema is the one
 * place to edit: `MatricesState` is derived from it, and `MatricesApi` joins that state to the tab
 * names in the numeric frame's API, so a changed field shows up as a type error wherever it is
 * used wrongly.
 */
import type { NxApi } from '../../kit/frames/numeric/numeric-frame.ts'
import * as saved from '../../kit/frames/schema.ts'
import { librarySchema } from './library/library.ts'
import type { TAB_NAMES } from './tab-names.ts'

/**
 * The limit handed to the list of answers in `expr.history`.
 */
export const HISTORY_LENGTH = 30

const resultText = saved.required(saved.text('', 60_000))

const answer = {
  in: '',
  latex: resultText,
  text: resultText,
  saved: saved.nullable(''),
  warnings: saved.list('', 10),
  /** The matrices that it was computed with, as texts. */
  given: saved.dictionary('', 26),
}

/**
 * In `spaces`, the older `B` is put before the spread so that a stored `b` wins: { op: 'proj', B:
 * 'C' } gains b: 'C', but { op: 'proj', B: 'C', b: 'D' } keeps 'D'.
 */
export const matricesSchema = saved.record({
  tab: saved.place('editor'),
  display: saved.view(saved.choice(['frac', 'dec'])),
  cur: saved.view('A'),
  sel: saved.view(saved.tuple(saved.whole(0, 0, 9), saved.whole(0, 0, 9))),
  mats: librarySchema,
  expr: {
    line: saved.draft('A*B'),
    history: saved.answer(saved.list(answer, HISTORY_LENGTH)),
  },
  // A tab's matrix is the one that was edited last, until another is chosen there.
  ops: {
    name: '',
    op: saved.choice([
      'det',
      'inv',
      'transpose',
      'conj',
      'trace',
      'rank',
      'power',
      'minors',
      'cofactors',
      'adj',
      'props',
      'norms',
    ]),
    method: saved.choice(['reduction', 'sarrus', 'cofactor', 'formula']),
    inv: saved.choice(['gj', 'adj']),
    kind: saved.choice(['row', 'col']),
    k: '1',
    p: '2',
  },
  elim: {
    name: '',
    mode: saved.choice(['gj', 'gauss']),
    aug: saved.choice(['0', '1']),
    pivoting: saved.choice(['natural', 'simple', 'partial']),
    view: saved.view(saved.choice(['all', 'step'])),
    step: saved.whole(0, 0, 1000),
  },
  sys: {
    src: saved.choice(['text', 'matrix']),
    text: '2x + y - z = 8\n-3x - y + 2z = -11\n-2x + y + 2z = -3',
    A: 'A',
    b: 'B',
    method: saved.choice(['gj', 'cramer', 'inverse', 'substitution', 'equalisation', 'reduction']),
  },
  spaces: saved
    .record({
      op: saved.choice(['fund', 'indep', 'gs', 'coords', 'basis', 'proj', 'ls']),
      A: '',
      /** The second basis, and the vector. */
      B: '',
      b: '',
    })
    // Once, the vector was chosen in the place of the second basis.
    .after((stored) =>
      ['coords', 'proj', 'ls'].includes(String(stored.op)) ? { b: stored.B, ...stored } : stored,
    ),
  eigen: { name: '', op: saved.choice(['eigen', 'diag', 'orthogonal', 'jordan', 'ch', 'power', 'exp']) },
  decomp: {
    name: '',
    op: saved.choice(['lu', 'qr', 'chol', 'svd', 'schur', 'spectral', 'pinv', 'quad']),
    quad: '2x^2 + 4xy + 3y^2',
    qsrc: saved.choice(['text', 'matrix']),
  },
})

export type MatricesState = saved.StateOf<typeof matricesSchema>
/**
 * The import of `TAB_NAMES` is type-only, so this adds no dependency at run time.
 */
export type MatricesTab = keyof typeof TAB_NAMES
export type MatricesApi = NxApi<MatricesState, MatricesTab>
