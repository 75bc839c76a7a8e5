/*
 * Holds the program templates of the assistant and the reader that turns written answers into
 * their pieces. A recipe lists its questions with working examples, and its `make` asks an
 * `Answers` for the text and returns parameters and lines of pseudocode, which are parsed and run
 * elsewhere. The first missing or malformed answer throws, so `make` gives a whole program or
 * none. The loop recipes share field keys such as `var`, `desde` and `hasta`, because the helpers
 * that write the loop's head and choose its parameters read them by those keys.
 */
import {
  Calculator,
  ChartLine,
  Crosshair,
  Funnel,
  GitBranch,
  Hourglass,
  type IconNode,
  ListChecks,
  ListOrdered,
  Repeat,
  Search,
  Sigma,
  Trophy,
  X,
} from 'lucide'
import { fail } from '../language/errors.ts'
import { splitList } from '../language/scanning.ts'
import { isIdentifier, parameterName, type TestValues } from '../program/program.ts'

export interface RecipeField {
  /**
   * The key by which `make` asks for the answer. It must be unique within a recipe, since the
   * lookup takes the first match.
   */
  k: string
  label: string
  /** What the form starts with. A field whose example has several lines takes lines. */
  example: string
  help?: string
  /**
   * With these the form shows a list to choose from instead of a text field.
   */
  options?: string[]
  /** What holds where nothing is written. */
  empty?: string
}

export interface Recipe {
  id: string
  title: string
  question: string
  icon: IconNode
  color: string
  fields: RecipeField[]
  /** The parameters and the lines of the program. */
  make(form: Answers): { params: string[]; codigo: string[] }
}

/** What was written in a recipe's form. Each reading throws the sentence for what is missing or wrong. */
export class Answers {
  constructor(
    private readonly recipe: Recipe,
    private readonly values: Record<string, string>,
  ) {}

  /** What was written, or what holds where nothing is. */
  optional(k: string): string {
    // An answer that is absent and one that was cleared differ. For «el paso», absent gives its
    // example, 0.5, while cleared gives its `empty`, 1. A field without `empty` gives an empty
    // string when cleared.
    return this.raw(k).trim() || this.field(k).empty || ''
  }

  required(k: string): string {
    return this.optional(k) || fail(`Falta «${this.field(k).label}».`)
  }

  name(k: string, what: string): string {
    const name = this.required(k)
    return isIdentifier(name)
      ? name
      : fail(`«${name}» no sirve como ${what}: letras, cifras y _, sin empezar por cifra.`)
  }

  /** The lines of a field, one level in. */
  body(k: string): string[] {
    // Called just for its error, since a blank body would leave no lines to measure below. Its
    // result is not used because it is trimmed, and losing the first line's indentation would
    // spoil the common one.
    this.required(k)
    const lines = this.raw(k)
      .replaceAll('\t', '  ')
      .split('\n')
      .filter((line) => line.trim())
    // The smallest indentation is taken off all the lines and two spaces are put back, so nesting
    // survives: lines at 4 and 6 spaces come out at 2 and 4.
    const common = Math.min(...lines.map((line) => line.search(/\S/)))
    return lines.map((line) => `  ${line.slice(common).trimEnd()}`)
  }

  /** Lines of the form "left → result". */
  cases(k: string, left: string): [string, string][] {
    const lines = this.raw(k)
      .split('\n')
      .map((line) => line.trim())
      .filter(Boolean)
    if (!lines.length) fail(`Falta al menos un caso: «${left} → resultado».`)
    return lines.map((line, n) => {
      // The first separator outside quotes parts the line. A quoted text can be taken only whole,
      // so `"a: b" → 1` is split at the arrow, and `9: "a: b"` at its first colon.
      const [, when, result] = /^((?:"[^"]*"|[^"])+?)\s*(?:→|->|=>|:)\s*(.+)$/.exec(line) ?? []
      return when && result
        ? [when, result]
        : fail(`El renglón ${n + 1} («${line}») necesita la flecha: ${left} → resultado.`)
    })
  }

  /** The test values, one for each parameter in order. */
  tests(params: string[]): TestValues {
    // Without parameters the field is not read. A table has no such field, and a sum up to 4 needs
    // no n, so the 100 still in its form must not count as one value too many.
    const text = params.length ? this.optional('prueba') : ''
    // A single parameter takes the whole text, commas included.
    const items = params.length === 1 ? [text] : splitList(text)
    if (items.length > params.length)
      fail(`En «Pruébala con» sobran valores: los datos son ${params.join(', ')}.`)
    // The keys are bare names: `*v` becomes `v`, and `x = 1` becomes `x`. Blank values are left
    // out, as are those of parameters beyond the last item; the trial run then asks for the value
    // by its parameter's name.
    return Object.fromEntries(
      items.flatMap((item, k) => (item ? [[params[k]!.replace(/^\*+|\s*=.*/g, ''), item]] : [])),
    )
  }

  private field(k: string): RecipeField {
    // The key must belong to the recipe. A `make` or a helper that asks for a field that its
    // recipe lacks fails here with a plain type error, not with a sentence for the user.
    return this.recipe.fields.find((field) => field.k === k)!
  }

  private raw(k: string): string {
    // With `??`, a cleared field stays blank and does not go back to its example.
    return this.values[k] ?? this.field(k).example
  }
}

const field = (k: string, label: string, example: string, help?: string): RecipeField => ({
  k,
  label,
  example,
  help,
})
const choice = (k: string, label: string, ...options: string[]): RecipeField => ({
  k,
  label,
  example: options[0]!,
  options,
})
/**
 * May be left blank: the recipes that use it then write no final branch.
 */
const otherwise = (label: string, example: string) => field('otro', label, example)
/** Empty, it is as in its example. */
const owned = (own: RecipeField): RecipeField => ({ ...own, empty: own.example })
/** A name that says more than what its recipe does is not one for whatever else it does. */
const ending = (nombre: string, prueba?: string, others = nombre) => [
  { ...field('nombre', 'el nombre', nombre), empty: others },
  ...(prueba ? [field('prueba', 'Pruébala con', prueba)] : []),
]
const data = (example: string) => field('datos', 'los datos', example, 'Sus nombres, separados por comas.')
/**
 * Clearing the counter or the start brings back its example. The default end has no such fallback,
 * so clearing it is an error; the search recipe passes an end of its own that falls back on 1000.
 */
const counting = (hasta = field('hasta', 'hasta', 'n')) => [
  owned(field('var', 'el contador', 'k')),
  owned(field('desde', 'desde', '1')),
  hasta,
]
const paraHead = (form: Answers) =>
  `para ${form.name('var', 'variable')} desde ${form.required('desde')} hasta ${form.required('hasta')}`
const dataOf = (form: Answers) => splitList(form.optional('datos'))

/** The data of a loop. Where it counts up to 4, not to the example's n, it has none. */
function loopData(form: Answers, term: string): string[] {
  const data = dataOf(form)
  // Something that is not an identifier counts as used: it stays in the list for the signature
  // check to judge, and never reaches the pattern in `isUsed`.
  const counts = (name: string) => !isIdentifier(name) || isUsed(name, form, term, 'desde', 'hasta')
  // One name in use keeps the whole list, so the test values still match the parameters by
  // position.
  return data.map(parameterName).some(counts) ? data : []
}

/**
 * Looks for the name as a whole word, though a digit may come before it: «2k» uses k, «k2» does
 * not. The name enters the pattern unescaped, so it must be an identifier.
 */
const isUsed = (name: string, form: Answers, ...keys: string[]) =>
  new RegExp(`(?<![\\p{L}_])${name}(?![\\p{L}\\d_])`, 'u').test(keys.map((k) => form.optional(k)).join(' '))

/** A name for the recipe's own variable that no answer uses. */
function freeName(wanted: string, form: Answers, ...keys: string[]): string {
  // Numbers start at 2. If the data are «n, S» and the term is «S k», the total of a sum is called
  // S2, so the user's S keeps its value.
  let name = wanted
  for (let n = 2; isUsed(name, form, ...keys); n++) name = wanted + n
  return name
}

/**
 * Given the letter, the start and the step, returns a `make`. The start must leave the first term
 * unchanged: 0 for a sum, 1 for a product. With «2k - 1» up to 5 the product is 1·1·3·5·7·9 = 945.
 */
const accumulating =
  (letter: string, start: number, step: (total: string, term: string) => string) => (form: Answers) => {
    const total = freeName(letter, form, 'datos', 'var', 'termino')
    return {
      params: loopData(form, 'termino'),
      codigo: [
        `${total} := ${start}`,
        paraHead(form),
        `  ${total} := ${step(total, form.required('termino'))}`,
        `devolver ${total}`,
      ],
    }
  }

/**
 * Wraps a term unless it is an unbroken run of names, numbers, powers, products and quotients.
 * Without the parentheses, multiplying by «2k - 1» would multiply by 2k and then subtract 1.
 */
const held = (term: string) => (/^[\p{L}\d_.^/*]+$/u.test(term) ? term : `(${term})`)

/**
 * The examples have to work together as they stand: a field that is not given falls back on its
 * own, and a test runs all the recipes that way.
 */
export const RECIPES: Recipe[] = [
  {
    id: 'formula',
    title: 'Aplicar una fórmula',
    question: '¿Qué datos entran y qué se calcula con ellos?',
    icon: Calculator,
    color: '--plot-1',
    fields: [
      data('b, h'),
      field('formula', 'la fórmula', 'b * h / 2'),
      ...ending('areaTriangulo', '6, 4', 'programa'),
    ],
    make(form) {
      const [params, formula] = [dataOf(form), form.required('formula')]
      // V = I·R names what it gives.
      const [, name = '', value] = /^(\p{L}[\p{L}\d_₀-₉]*)\s*:?=(?!=)(.+)$/u.exec(formula) ?? []
      const isGiven = params.some((param) => parameterName(param) === name)
      return { params, codigo: [`devolver ${value && !isGiven ? value.trim() : formula}`] }
    },
  },
  {
    id: 'trozos',
    title: 'Decidir con condiciones',
    question: '¿Qué da en cada situación? Sirve para funciones a trozos.',
    icon: GitBranch,
    color: '--plot-5',
    fields: [
      data('x'),
      field(
        'casos',
        'las condiciones',
        'x < 0 → -x\nx ≤ 2 → x^2',
        'Una por renglón: condición → resultado (también vale «:»).',
      ),
      otherwise('si no se cumple ninguna', '4'),
      ...ending('trozos', '1.5'),
    ],
    // The branches form a chain in which the first condition that holds wins. So «x ≤ 2» need not
    // repeat that x is not negative, and 1.5 gives 1.5² = 2.25.
    make: (form) => ({
      params: dataOf(form),
      codigo: [
        ...form
          .cases('casos', 'condición')
          .flatMap(([when, result], k) => [`${k ? 'si no, si' : 'si'} ${when}`, `  devolver ${result}`]),
        ...(form.optional('otro') ? ['si no', `  devolver ${form.optional('otro')}`] : []),
      ],
    }),
  },
  {
    id: 'segun',
    title: 'Elegir según un valor',
    question: '¿Qué resultado le toca a cada valor?',
    icon: ListChecks,
    color: '--plot-5',
    fields: [
      field('dato', 'lo que se mira', 'mes'),
      field(
        'casos',
        'los casos',
        '2 → 28\n4, 6, 9, 11 → 30',
        'Uno por renglón: valor → resultado (también vale «:»).',
      ),
      otherwise('en otro caso', '31'),
      ...ending('diasDelMes', '9', 'programa'),
    ],
    make(form) {
      // The answer is both the value that is looked at and the program's only parameter, so it has
      // to be a plain name and not an expression.
      const dato = form.name('dato', 'dato')
      const cases = form
        .cases('casos', 'valor')
        .flatMap(([value, result]) => [`  caso ${value}`, `    devolver ${result}`])
      const other = form.optional('otro') ? ['  en otro caso', `    devolver ${form.optional('otro')}`] : []
      return { params: [dato], codigo: [`según ${dato}`, ...cases, ...other] }
    },
  },
  {
    id: 'suma',
    title: 'Sumar una serie',
    question: '¿Qué término se suma, y desde dónde hasta dónde?',
    icon: Sigma,
    color: '--plot-4',
    fields: [field('termino', 'el término', '1/k^2'), ...counting(), data('n'), ...ending('suma', '100')],
    make: accumulating('S', 0, (total, term) => `${total} + ${held(term)}`),
  },
  {
    id: 'producto',
    title: 'Multiplicar muchos factores',
    question: '¿Qué factor se multiplica, y desde dónde hasta dónde?',
    icon: X,
    color: '--plot-4',
    fields: [field('termino', 'el factor', '2k - 1'), ...counting(), data('n'), ...ending('producto', '5')],
    make: accumulating('P', 1, (total, term) => `${total} * ${held(term)}`),
  },
  {
    id: 'tabla',
    title: 'Hacer una tabla de valores',
    question: '¿De qué fórmula, y para qué valores de x?',
    icon: ChartLine,
    color: '--plot-3',
    fields: [
      field('formula', 'la fórmula', 'x^2 - 2x'),
      owned(field('var', 'la variable', 'x')),
      field('desde', 'desde', '0'),
      field('hasta', 'hasta', '3'),
      { ...field('paso', 'el paso', '0.5'), empty: '1' },
      ...ending('valores'),
    ],
    make(form) {
      // The variable for the result gives way if the user's own is called y or the formula
      // mentions one. With the examples, x goes from 0 to 3 by 0.5, which shows 7 lines, and the
      // value returned is the last: 3² - 2·3 = 3.
      const [x, y] = [form.name('var', 'variable'), freeName('y', form, 'var', 'formula')]
      const head = paraHead(form) + (form.optional('paso') && ` paso ${form.optional('paso')}`)
      return {
        params: [],
        codigo: [
          head,
          `  ${y} := ${form.required('formula')}`,
          `  mostrar "${x} = {${x}}: ${y} = {${y}}"`,
          `devolver ${y}`,
        ],
      }
    },
  },
  {
    id: 'contar',
    title: 'Contar los que cumplen algo',
    question: '¿Entre qué números, y qué tienen que cumplir?',
    icon: Funnel,
    color: '--plot-2',
    fields: [
      field('cond', 'la condición', 'k mod 3 = 0 or k mod 5 = 0'),
      ...counting(),
      data('n'),
      ...ending('cuenta', '100'),
    ],
    make(form) {
      // The counter must not share a name with anything that the condition reads. Up to 100 there
      // are 33 multiples of 3 and 20 of 5, with 6 counted twice, so the example gives 47.
      const c = freeName('c', form, 'datos', 'var', 'cond')
      return {
        params: loopData(form, 'cond'),
        codigo: [
          `${c} := 0`,
          paraHead(form),
          `  si ${form.required('cond')}`,
          `    ${c} := ${c} + 1`,
          `devolver ${c}`,
        ],
      }
    },
  },
  {
    id: 'buscar',
    title: 'Buscar el primero que cumple algo',
    question: '¿Qué tiene que cumplir, y hasta dónde se busca?',
    icon: Search,
    color: '--plot-2',
    fields: [
      field('cond', 'la condición', '2^k > n'),
      ...counting(owned(field('hasta', 'hasta', '1000'))),
      data('n'),
      ...ending('primero', '1000000'),
    ],
    // Returning from inside the loop is what makes it the first match; the last line is reached
    // when no number met the condition. For 1000000 the answer is 20, since 2^19 is 524288 and
    // 2^20 is 1048576.
    make: (form) => ({
      params: loopData(form, 'cond'),
      codigo: [
        paraHead(form),
        `  si ${form.required('cond')}`,
        `    devolver ${form.required('var')}`,
        'devolver "ninguno"',
      ],
    }),
  },
  {
    id: 'extremo',
    title: 'El mayor o el menor de una lista',
    question: '¿Cuál de los dos buscas?',
    icon: Trophy,
    color: '--plot-6',
    fields: [choice('cual', 'lo que se busca', 'el mayor', 'el menor'), ...ending('extremo', '[7, 2, 9, 4]')],
    // Starting from the first element and not from 0 keeps the result right for a list of negative
    // numbers.
    make: (form) => ({
      params: ['v'],
      codigo: [
        'mejor := v[1]',
        'para cada x en v',
        `  si x ${form.required('cual') === 'el mayor' ? '>' : '<'} mejor`,
        '    mejor := x',
        'devolver mejor',
      ],
    }),
  },
  {
    id: 'sucesion',
    title: 'Una sucesión recurrente',
    question: '¿Cómo empieza y cómo sale cada término del anterior?',
    icon: ListOrdered,
    color: '--plot-4',
    fields: [
      field('inicio', 'el primer término', '1'),
      field('regla', 'el siguiente término', '2a + 1', '«a» es el término anterior, y «k» su lugar.'),
      ...ending('termino', '10'),
    ],
    // The first term is already there, so the n-th needs n - 1 rounds: 1, 3, 7 and so on up to
    // 1023 for the tenth. The names a and k are fixed because the help text offers them for the
    // rule; in round k, a still holds term k.
    make: (form) => ({
      params: ['n'],
      codigo: [
        `a := ${form.required('inicio')}`,
        'para k desde 1 hasta n - 1',
        `  a := ${form.required('regla')}`,
        'devolver a',
      ],
    }),
  },
  {
    id: 'mientras',
    title: 'Contar pasos hasta que algo ocurra',
    question: '¿Qué se repite, y mientras se cumpla qué?',
    icon: Hourglass,
    color: '--plot-4',
    fields: [
      data('n'),
      field('cond', 'mientras', 'n > 1'),
      field(
        'cuerpo',
        'lo que se repite',
        'si n mod 2 = 0\n  n := n / 2\nsi no\n  n := 3n + 1',
        'Un paso por renglón.',
      ),
      ...ending('cuantosPasos', '6'),
    ],
    make(form) {
      // The counter goes up before the body, so a `continuar` written there cannot skip the count.
      // From 6 the values are 3, 10, 5, 16, 8, 4, 2 and 1: 8 steps.
      const c = freeName('pasos', form, 'datos', 'cond', 'cuerpo')
      return {
        params: dataOf(form),
        codigo: [
          `${c} := 0`,
          `mientras ${form.required('cond')}`,
          `  ${c} := ${c} + 1`,
          ...form.body('cuerpo'),
          `devolver ${c}`,
        ],
      }
    },
  },
  {
    id: 'veces',
    title: 'Repetir unos pasos n veces',
    question: '¿Qué pasos, cuántas veces, y qué se devuelve al final?',
    icon: Repeat,
    color: '--plot-4',
    fields: [
      data('capital, n'),
      field('veces', 'cuántas veces', 'n'),
      field(
        'cuerpo',
        'lo que se repite',
        'capital := capital * 1.1\nmostrar capital',
        'Un paso por renglón.',
      ),
      field('resultado', 'el resultado', 'capital'),
      ...ending('ahorro', '1000, 3', 'programa'),
    ],
    // The steps may change the parameters themselves, as the example does with its capital: 1000
    // grows by a tenth three times to 1331, and each round shows a line.
    make: (form) => ({
      params: dataOf(form),
      codigo: [
        `repetir ${form.required('veces')} veces`,
        ...form.body('cuerpo'),
        `devolver ${form.required('resultado')}`,
      ],
    }),
  },
  {
    id: 'raiz',
    title: 'Resolver f(x) = 0 por bisección',
    question: '¿Qué función continua, y entre qué valores cambia de signo?',
    icon: Crosshair,
    color: '--plot-1',
    fields: [field('formula', 'f(x)', 'x^2 - 2'), ...ending('cero', '1, 2')],
    // Bisection keeps the change of sign between a and b. If f has the same sign at a and c, the
    // change is in the right half and a moves; otherwise b moves, also when c is an exact root.
    // Fifty halvings shrink an interval of width 1 to about 10^-15.
    make: (form) => ({
      params: ['a', 'b'],
      codigo: [
        `f(x) := ${form.required('formula')}`,
        'si f(a) * f(b) > 0',
        '  devolver "f no cambia de signo"',
        'repetir 50 veces',
        '  c := (a + b) / 2',
        '  si f(a) * f(c) > 0',
        '    a := c',
        '  si no',
        '    b := c',
        'devolver c',
      ],
    }),
  },
]
