/** Scripts that compute the operators of the field in other algebra systems. Each throws when a text cannot be read. */
import { componentsOf, isName, namesIn, readField, systemOf, type VectorFieldModel } from '../fields/model.ts'
import { exprCode, type Target, targetNames } from './code.ts'

/**
 * The operators are defined for three coordinates, so q, h and the components must have three
 * entries each, and they simplify their own results.
 */
export function sympyScript(model: VectorFieldModel): string {
  const { label, q, h, field, further, parameter } = translate(model, 'python')
  // The names serve both as the left side and as the text for SymPy. The further ones end in a
  // comma, as in `k, = sp.symbols("k,", real=True)`, which makes SymPy return a tuple even for a
  // single name, so that the unpacking works.
  const declare = (names: string) => `${names} = sp.symbols("${names}", real=True)`
  // The symbols and the parameter come before hh, whose formulas may use them. sp.Tuple turns a
  // plain 1 into a SymPy number, so that quotients of scale factors stay exact instead of becoming
  // Python floats.
  return lines(
    'import sympy as sp',
    '',
    `# Sistema: ${label} — fórmulas generales con factores de escala`,
    declare(q.join(', ')),
    further.length > 0 && declare(`${further.join(', ')},`),
    parameter && `a = sp.S(${parameter})`,
    `qq = (${q.join(', ')})  # coordenadas`,
    `hh = sp.Tuple(${h.join(', ')})  # factores de escala`,
    'HH = hh[0]*hh[1]*hh[2]',
    SYMPY_OPERATORS,
    model.kind === 'scalar'
      ? [`f = ${field[0]}`, 'print("grad f =", grad(f))', 'print("lap f  =", lap(f))']
      : [
          `F = [${field.join(', ')}]`,
          'print("div F  =", div(F))',
          'print("rot F  =", curl(F))',
          'print("lap F  =", veclap(F))',
          'print("¿conservativo? (si el dominio es simplemente conexo)", all(c == 0 for c in curl(F)), " ¿solenoidal?", div(F) == 0)',
        ],
  )
}

/**
 * Here the operators do not simplify, so each result is wrapped in simplify, and it is printed
 * because its line has no closing semicolon. The sym around the field matters for a constant one:
 * on plain numbers, diff takes differences of neighbours instead of derivatives.
 */
export function matlabScript(model: VectorFieldModel): string {
  const { label, q, h, field, further, parameter } = translate(model, 'matlab')
  return lines(
    `% Sistema: ${label} — Symbolic Math Toolbox`,
    '% Fórmulas generales con factores de escala hh(i) (válidas en curvilíneas).',
    `syms ${[...q, ...further].join(' ')} real`,
    parameter && `a = ${parameter};`,
    `qq = [${q.join(', ')}];`,
    `hh = sym([${h.join(', ')}]);`,
    MATLAB_OPERATORS,
    model.kind === 'scalar'
      ? [`f = sym(${field[0]});`, 'gradf = simplify(grad_(f))', 'lapf  = simplify(lap_(f))']
      : [
          `F = sym([${field.join(', ')}]);`,
          'divF  = simplify(div_(F))',
          'curlF = simplify(curl_(F))',
          'lapF  = simplify(grad_(div_(F)) - curl_(curl_(F)))  % laplaciano vectorial',
        ],
  )
}

export function wolframScript(model: VectorFieldModel): string {
  // The further symbols are not asked for, since an undefined name in the Wolfram Language stands
  // for itself and needs no declaration.
  const { label, dims, param, q, h, field, parameter } = translate(model, 'wolfram')
  // Its charts have the names of the usual systems.
  const chart = !param && model.system !== 'custom' && model.system.replace(/^./, (c) => c.toUpperCase())
  const isScalar = model.kind === 'scalar'
  // In a plane system the coordinates, scale factors and components are cut to two, so that the
  // lists keep equal lengths.
  const list = (items: string[]) => `{${items.slice(0, dims).join(', ')}}`
  const builtIn = (operator: string) => `${operator}[${isScalar ? 'f' : 'F'}, ${list(q)}, "${chart}"]`
  // With a chart the built-in operator is called, and otherwise the general formula from
  // WOLFRAM_OPERATORS. The postfix // binds more loosely than the minus, so Simplify receives the
  // whole difference of the vector Laplacian.
  const output = (operator: string, general: string) => `${chart ? builtIn(operator) : general} // Simplify`
  // qq and hh go before the operators because HH is evaluated as soon as it is assigned.
  return lines(
    `(* Sistema: ${label} *)`,
    parameter && `a = ${parameter};`,
    isScalar ? `f = ${field[0]};` : `F = ${list(field)};`,
    !chart && [`qq = ${list(q)};`, `hh = ${list(h)};`, WOLFRAM_OPERATORS],
    isScalar
      ? [output('Grad', 'grad[f]'), output('Laplacian', 'lap[f]')]
      : [
          output('Div', 'div[F]'),
          `${output('Curl', 'curl[F]')}${dims === 2 ? '  (* escalar en el plano *)' : ''}`,
          `${output('Laplacian', 'grad[div[F]] - curl[curl[F]]')}  (* laplaciano vectorial *)`,
        ],
  )
}

/** The system and the field in the target's syntax, and the `further` symbols that they hold. */
function translate(model: VectorFieldModel, target: Target) {
  const system = systemOf(model)
  // The coordinates become variables of the script, so each must be usable as a name.
  if (!system.coords.every(isName)) throw new Error('cada coordenada necesita un nombre.')
  const read = (texts: string[]) => texts.map((text) => readField(text, model))
  const field = read(model.kind === 'scalar' ? [model.f] : componentsOf(model))
  // An empty parameter counts as 1. A system without one reads nothing here, so `parameter` ends
  // up undefined and its line drops out of the script.
  const [h, a] = [read(system.h), read(system.param ? [model.a.trim() || '1'] : [])]
  const defined = [...system.coords, ...(system.param ? ['a'] : [])]
  // One map serves the declarations and all the formulas, so a symbol renamed for the target, such
  // as lambda to lambda_ in Python, is spelled alike everywhere.
  const names = targetNames([...defined, ...[...field, ...h, ...a].flatMap(namesIn)], target)
  const write = (formulas: typeof field) => formulas.map(({ tree }) => exprCode(tree, target, names))
  // The spread must come first, so that the translated h replaces the system's own texts.
  return {
    ...system,
    q: system.coords.map((name) => names.get(name)!),
    h: write(h),
    field: write(field),
    parameter: write(a)[0],
    further: [...names].flatMap(([name, own]) => (defined.includes(name) ? [] : own)),
  }
}

/**
 * Drops false and undefined but keeps empty strings, which are the blank lines of a script; a
 * plain truthiness filter would lose them.
 */
const lines = (...parts: (string | string[] | false | undefined)[]) =>
  parts
    .flat()
    .filter((line) => typeof line === 'string')
    .join('\n')

/**
 * With scale factors 1, r, 1 the first term of div is the derivative of r*F[0] by r, over r. The
 * pairs in curl are cyclic, which gives its components their order and signs. veclap uses the
 * identity because the base vectors of curvilinear coordinates turn from point to point, so lap of
 * each component would not do.
 */
const SYMPY_OPERATORS = `
def grad(f):
    return [sp.simplify(sp.diff(f, qq[i])/hh[i]) for i in range(3)]

def div(F):
    return sp.simplify(sum(sp.diff(HH/hh[i]*F[i], qq[i]) for i in range(3))/HH)

def curl(F):
    return [sp.simplify((sp.diff(hh[k]*F[k], qq[j]) - sp.diff(hh[j]*F[j], qq[k]))/(hh[j]*hh[k]))
            for j, k in ((1, 2), (2, 0), (0, 1))]

def lap(f):
    return sp.simplify(sum(sp.diff(HH/hh[i]**2*sp.diff(f, qq[i]), qq[i]) for i in range(3))/HH)

def veclap(F):  # ∇²F = ∇(∇·F) − ∇×(∇×F)
    return [sp.simplify(g - c) for g, c in zip(grad(div(F)), curl(curl(F)))]
`

/**
 * An anonymous function captures variables when it is created, so qq and hh must exist before this
 * block, HH must open it, and lap_ must follow grad_ and div_.
 */
const MATLAB_OPERATORS = `HH = hh(1)*hh(2)*hh(3);
grad_ = @(f) [diff(f, qq(1))/hh(1), diff(f, qq(2))/hh(2), diff(f, qq(3))/hh(3)];
div_ = @(F) (diff(HH/hh(1)*F(1), qq(1)) + diff(HH/hh(2)*F(2), qq(2)) + diff(HH/hh(3)*F(3), qq(3)))/HH;
curl_ = @(F) [(diff(hh(3)*F(3), qq(2)) - diff(hh(2)*F(2), qq(3)))/(hh(2)*hh(3)), ...
              (diff(hh(1)*F(1), qq(3)) - diff(hh(3)*F(3), qq(1)))/(hh(3)*hh(1)), ...
              (diff(hh(2)*F(2), qq(1)) - diff(hh(1)*F(1), qq(2)))/(hh(1)*hh(2))];
lap_ = @(f) div_(grad_(f));
`

/** Without iterators, which would capture a constant called i. */
const WOLFRAM_OPERATORS = `HH = Times @@ hh;
grad[f_] := D[f, {qq}]/hh;
div[F_] := Total[MapThread[D, {HH/hh*F, qq}]]/HH;
curl[F_] := {(D[hh[[3]]*F[[3]], qq[[2]]] - D[hh[[2]]*F[[2]], qq[[3]]])/(hh[[2]]*hh[[3]]),
             (D[hh[[1]]*F[[1]], qq[[3]]] - D[hh[[3]]*F[[3]], qq[[1]]])/(hh[[3]]*hh[[1]]),
             (D[hh[[2]]*F[[2]], qq[[1]]] - D[hh[[1]]*F[[1]], qq[[2]]])/(hh[[1]]*hh[[2]])};
lap[f_] := div[grad[f]];`
