"""Derivatives with their steps. Each function answers for one way of putting functions together; what it finds is told
as it goes: the parts first, then the rule that joins them."""

from dataclasses import dataclass, field

import sympy as sp
from sympy import Add, Mul, Pow, S

from tv_board import equal, rows, width
from tv_core import (
    UserError,
    parse,
    result,
    same_value,
    simplest,
    spoken,
    step,
    steps_ending_in,
    sym,
    to_latex as L,
    to_text,
    typed_latex,
    variable_of,
)
from tv_forms import fraction, with_plain_bars
from tv_print import sum_of
from tv_reading import with_integrals_held
from tv_values import exact_at

MOST_STEPS = 8
HIGHEST_ORDER = 20


def op_diff(request):
    """The derivative of `expr` with respect to `var`, `order` times; of an equation, y′ by implicit differentiation."""
    names = {name: sym(name) for name in [str(request.get('var') or '').strip()] if name.isalpha()}
    by = variable_of(request)
    f = with_integrals_held(by, lambda: parse(request.get('expr', ''), names))
    if f.has(sp.Integral) and not (isinstance(f, sp.Expr) and not f.is_Matrix and _loses_its_integrals(f, by)):
        f = parse(request.get('expr', ''), names)
    if isinstance(f, sp.Eq):
        return implicit_derivative(f, request)
    if not isinstance(f, (sp.Expr, sp.MatrixBase)):
        raise UserError('Solo se pueden derivar funciones, no condiciones.')
    x = by if f.has(sp.Integral) else variable_of(request, f)
    order = _order(request)
    power = f'^{{{order}}}' if order > 1 else ''
    question = rf'\frac{{d{power}}}{{d{L(x)}{power}}}\left({typed_latex(request["expr"])}\right)'
    if isinstance(f, sp.MatrixBase):
        return result(f.diff(x, order), inputLatex=question)
    derivatives, steps = [f], []
    for _ in range(order):
        value, told = derivative(derivatives[-1], x)
        derivatives.append(value)
        steps = told if order == 1 else steps + [told]
    found = derivatives[-1]
    if order > 1:
        steps = _one_after_another(derivatives, steps, x)
    warnings = _corners(derivatives, x)
    if order == 1 and not f.has(sp.Integral) and same_value(found, sp.diff(f, x)) is False:
        found, steps = sp.diff(f, x), []
        warnings.append('No se muestran los pasos: la comprobación numérica no los confirmó.')
    return result(found, steps=steps_ending_in(steps, L(found)), warnings=warnings, inputLatex=question)


def _corners(derivatives, x):
    """Where an earlier derivative has no value, though the last formula does not show it: |x|″ is 0, but not at 0."""
    walls = [
        {bars.args[0] for bars in one.atoms(sp.Abs) if bars.has(x) and one.has(1 / bars)} for one in derivatives[1:]
    ]
    return [f'Vale donde {spoken(inside)} ≠ 0.' for inside in sorted(set().union(*walls) - walls[-1], key=str)]


def derivative(f, x):
    """f′ in textbook form, and the steps that lead to it."""
    if not f.has(x):
        return S.Zero, [
            step('Derivada de una constante', equal(_prime(f), '0'), f'No depende de {x}: no cambia cuando {x} cambia.')
        ]
    if f == x:
        return S.One, [
            step(f'Derivada de {x}', equal(_prime(f), '1'), 'La recta y = x sube 1 por cada unidad que avanza.')
        ]
    if f.has(sp.Integral):
        return _by_fundamental_theorem(f, x)
    for detail in (True, False):
        board = _Board(x, detail)
        raw = board.whole(f)
        if len(board.lines) < MOST_STEPS:
            break
    found = simplest(with_plain_bars(raw) if f.has(sp.Abs) and not f.has(sp.sign) else raw)
    steps = [line.step() for line in board.lines]
    if L(found) != L(raw) or not steps_ending_in(steps, L(found)):
        steps.append(step('Simplificar', equal('', L(found)), _what_was_joined(raw, found)))
    others = sorted((symbol.name for symbol in f.free_symbols - {x}))
    if others and steps and 'why' not in steps[0]:
        names = ' y '.join([', '.join(others[:-1]), others[-1]] if len(others) > 1 else others)
        steps[0][
            'why'
        ] = f'Se deriva respecto de {x}: {names} cuenta{"n" if len(others) > 1 else ""} como número{"s" if len(others) > 1 else ""}.'
    return found, steps


def _loses_its_integrals(f, x):
    """Whether they stand only in a sum, with constant factors."""
    letters = {integral: sp.Dummy() for integral in f.atoms(sp.Integral)}
    return not any(f.xreplace(letters).diff(letter).has(x, *letters.values()) for letter in letters.values())


def _by_fundamental_theorem(f, x):
    letters = {integral: sp.Dummy() for integral in sorted(f.atoms(sp.Integral), key=str)}
    plain, steps = f.xreplace(letters), []
    total = derivative(plain.xreplace(dict.fromkeys(letters.values(), S.Zero)), x)[0]
    for integral, letter in letters.items():
        t, low, high = integral.limits[0]
        at_high, at_low = (
            exact_at(integral.function, {t: end}) * derivative(end, x)[0] if end.has(x) else S.Zero
            for end in (high, low)
        )
        why = 'El integrando en cada límite, por la derivada de ese límite; el de abajo resta.'
        steps.append(step('Teorema fundamental del cálculo', equal(_prime(integral), L(at_high - at_low)), why))
        total += plain.diff(letter) * (at_high - at_low)
    if not steps_ending_in(steps, L(total)):
        steps.append(step('Regla de la suma', equal(_prime(f), L(total))))
    return total, steps


def implicit_derivative(equation, request):
    """y′ on the curve of an equation in x and y."""
    x = variable_of(request, sym('x'))
    others = sorted(equation.free_symbols - {x}, key=lambda symbol: (symbol.name != 'y', symbol.name))
    if not others:
        raise UserError('Para derivar una ecuación hacen falta dos variables, como en x^2 + y^2 = 1.')
    y = others[0]
    curve = equation.lhs - equation.rhs
    by_x, by_y = sp.expand(curve.diff(x)), sp.expand(curve.diff(y))
    if by_y == 0:
        raise UserError(f'La ecuación no depende de {y}.')
    prime = f"{L(y)}'"
    terms = [L(term) for term in by_x.as_ordered_terms() if term != 0]
    terms += [
        f'{_factor_latex(term)}\\, {prime}' if abs(term) != 1 else ('-' if term == -1 else '') + prime
        for term in by_y.as_ordered_terms()
    ]
    found = simplest(sp.cancel(-by_x / by_y))
    above, below = fraction(found)
    reason = f'{y} depende de {x}: al derivar {y} aparece {y}′, por la regla de la cadena.'
    steps = [step('Derivar los dos lados', equal(sum_of(terms), '0'), reason)]
    if len(by_y.as_ordered_terms()) > 1 or by_x != 0:
        steps.append(
            step(
                f'Agrupar {y}′',
                equal(rf'{_factor_latex(by_y)}\, {prime}', L(-by_x)),
                f'La ecuación es de primer grado en {y}′, aunque la curva no lo sea.',
            )
        )
    steps.append(
        step(
            f'Despejar {y}′',
            equal(prime, L(found)),
            (
                f'Vale donde {spoken(below)} ≠ 0. Donde se anula, la tangente puede ser vertical.'
                if below.has(x, y)
                else None
            ),
        )
    )
    return result(
        found,
        latex=f'{prime} = {L(found)}',
        numeric=False,
        steps=steps,
        inputLatex=rf"{L(equation)},\quad {prime} = \,?",
    )


@dataclass(frozen=True)
class Known:
    """A function of the table: how its derivative is called, and the derivative itself in terms of the argument."""

    name: str  # with its article, as in «Derivada del seno»
    gives: object
    why: str = ''
    short: str = ''  # as in «Cadena en el seno»


TABLE = {
    sp.sin: Known('del seno', sp.cos, 'Es de la tabla, y vale con el ángulo en radianes.', 'el seno'),
    sp.cos: Known('del coseno', lambda u: -sp.sin(u), 'El coseno es el que cambia de signo; el seno, no.', 'el coseno'),
    sp.tan: Known('de la tangente', lambda u: sp.sec(u) ** 2, 'También se escribe 1 + tan² o 1/cos².', 'la tangente'),
    sp.cot: Known('de la cotangente', lambda u: -sp.csc(u) ** 2, '', 'la cotangente'),
    sp.sec: Known('de la secante', lambda u: sp.sec(u) * sp.tan(u), '', 'la secante'),
    sp.csc: Known('de la cosecante', lambda u: -sp.csc(u) * sp.cot(u), '', 'la cosecante'),
    sp.exp: Known('de la exponencial', sp.exp, 'La exponencial de base e es su propia derivada.', 'la exponencial'),
    sp.log: Known('del logaritmo', lambda u: 1 / u, 'Es de la tabla: la derivada de ln x es 1/x.', 'el logaritmo'),
    sp.asin: Known('del arcoseno', lambda u: 1 / sp.sqrt(1 - u**2), '', 'el arcoseno'),
    sp.acos: Known('del arcocoseno', lambda u: -1 / sp.sqrt(1 - u**2), '', 'el arcocoseno'),
    sp.atan: Known('del arcotangente', lambda u: 1 / (1 + u**2), '', 'el arcotangente'),
    sp.acot: Known('del arcocotangente', lambda u: -1 / (1 + u**2), '', 'el arcocotangente'),
    sp.sinh: Known('del seno hiperbólico', sp.cosh, '', 'el seno hiperbólico'),
    sp.cosh: Known('del coseno hiperbólico', sp.sinh, 'Aquí no hay cambio de signo.', 'el coseno hiperbólico'),
    sp.tanh: Known('de la tangente hiperbólica', lambda u: sp.sech(u) ** 2, '', 'la tangente hiperbólica'),
    sp.asinh: Known('del argumento sh', lambda u: 1 / sp.sqrt(u**2 + 1), '', 'el argumento sh'),
    sp.acosh: Known('del argumento ch', lambda u: 1 / sp.sqrt(u**2 - 1), '', 'el argumento ch'),
    sp.atanh: Known('del argumento th', lambda u: 1 / (1 - u**2), '', 'el argumento th'),
    sp.Abs: Known(
        'del valor absoluto', lambda u: u / sp.Abs(u), 'Vale 1 o −1, y no existe donde se anula.', 'el valor absoluto'
    ),
}

POWER = ('Regla de la potencia', 'El exponente pasa a multiplicar y baja en 1.')


@dataclass
class _Line:
    title: str
    equalities: list
    why: str = ''
    simple: bool = field(default=False)  # may share its line with others of the same title

    def step(self):
        if len(self.equalities) == 1:
            return step(self.title, equal(*self.equalities[0]), self.why)
        line = r',\quad '.join(' = '.join(sides) for sides in self.equalities)
        return step(
            self.title, line if width(line) <= 27 else rows(*(' = '.join(sides) for sides in self.equalities)), self.why
        )


class _Board:
    """Works out a derivative and notes each move. Without `detail`, the parts of a long derivation take one step in all."""

    def __init__(self, x, detail=True):
        self.x = x
        self.detail = detail
        self.lines = []
        self.quiet = 0
        self.told = set()

    def note(self, title, equalities, why='', simple=False):
        if self.quiet:
            return
        last = self.lines[-1] if self.lines else None
        fresh = [sides for sides in equalities if sides[0] not in self.told]
        self.told.update(sides[0] for sides in fresh)
        if not fresh:
            return
        if simple and last and last.simple and last.title == title:
            last.equalities += fresh
        else:
            why = '' if any(line.why == why for line in self.lines) else why
            self.lines.append(_Line(title, fresh, why, simple))

    def whole(self, f):
        """The derivative of the function asked for."""
        if f.is_Add:
            return self.sum(f)
        coefficient, rest = f.as_coeff_Mul()
        if (
            rest.is_polynomial(self.x)
            and not rest.is_Add
            and not (rest.is_Pow and rest.base.is_Add)
            and not rest.is_Mul
        ):
            return self.simple(f)
        return self.of(f)

    def of(self, f):
        if not f.has(self.x):
            return S.Zero
        if f == self.x:
            return S.One
        if self.is_simple(f):
            return self.simple(f)
        if f.is_Add:
            return self.sum(f)
        above, below = fraction(f)
        if below.has(self.x):
            return self.quotient(f, above, below)
        constant, rest = f.as_independent(self.x, as_Add=False)
        if constant != 1:
            inner = self.of(rest)
            self.note(
                'Factor constante',
                [(_prime(f), L(constant * inner))],
                'Un número que multiplica se conserva: (k·f)′ = k·f′.',
            )
            return constant * inner
        if f.is_Mul:
            return self.product(f)
        if isinstance(f, sp.exp):
            return self.chain(f, TABLE[sp.exp], f.args[0])
        if f.is_Pow:
            return self.power(f)
        if type(f) in TABLE and len(f.args) == 1:
            return self.chain(f, TABLE[type(f)], f.args[0])
        return self.without_method(f)

    def is_simple(self, f):
        """Whether its derivative is one line for anybody who knows the table."""
        x = self.x
        rest = f.as_independent(x, as_Add=False)[1]
        if rest == x or (rest.is_Pow and rest.base == x and not rest.exp.has(x)):
            return True
        if f.is_Add:
            return (
                f.is_polynomial(x)
                and len(f.args) <= 4
                and not any(part.is_Pow and part.base.is_Add for part in f.atoms(Pow))
            )
        if rest.is_Pow and rest.exp == x and not rest.base.has(x):
            return True
        return type(rest) in TABLE and rest.args == (x,)

    def simple(self, f):
        x = self.x
        value = sp.diff(f, x)
        rest = f.as_independent(x, as_Add=False)[1]
        if rest == x:
            if f != x:
                self.note(
                    POWER[0],
                    [(_prime(f), L(value))],
                    'La x tiene exponente 1: solo queda el número que multiplica.',
                    simple=True,
                )
        elif f.is_Add:
            self.note('Derivar el polinomio', [(_prime(f), L(value))], simple=True)
        elif rest.is_Pow and rest.base == x:
            if rest.exp == S.Half:
                self.note(
                    'Derivada de la raíz', [(_prime(f), L(value))], 'La raíz es una potencia: x^(1/2).', simple=True
                )
            elif rest.exp.is_Integer and rest.exp > 0:
                self.note(POWER[0], [(_prime(f), L(value))], POWER[1], simple=True)
            else:
                if not rest.exp.is_Rational:
                    value = f / rest * rest.exp * x ** (rest.exp - 1)  # SymPy would leave n·xⁿ/x
                elif rest.exp < 0 or rest.exp.p == 1 or rest.exp.q != 2:
                    scale = f'{L(f / rest)} ' if f != rest else ''
                    self.note(
                        'Escribir como potencia',
                        [(L(f), f'{scale}{L(x)}^{{{L(rest.exp)}}}')],
                        'Así sirve la regla de la potencia.',
                    )
                self.note(POWER[0], [(_prime(f), L(value))], POWER[1], simple=True)
        elif rest.is_Pow and rest.base is not S.Exp1:
            value = f * sp.log(rest.base)
            self.note(
                'Exponencial de base a',
                [(_prime(f), L(value))],
                'Con base distinta de e aparece el logaritmo de la base: (aˣ)′ = aˣ·ln a.',
                simple=True,
            )
        else:
            known = TABLE[type(rest)]
            value = (f / rest) * known.gives(x)
            self.note('Derivada ' + known.name, [(_prime(f), L(value))], known.why, simple=True)
        return value

    def sum(self, f):
        x = self.x
        terms = [term for term in f.as_ordered_terms() if term.has(x)]
        constants = [term for term in f.as_ordered_terms() if not term.has(x)]
        powers = [term for term in terms if _is_monomial(term, x)]
        others = [term for term in terms if term not in powers]
        bent = [term for term in powers if term.as_independent(x, as_Add=False)[1] != x]
        if bent:
            self.note(
                POWER[0],
                [
                    (_prime(rest), L(rest.diff(x)))
                    for rest in dict.fromkeys(term.as_independent(x, as_Add=False)[1] for term in bent)
                ],
                POWER[1],
                simple=True,
            )
            scaled = [
                (_prime(abs_term), L(abs_term.diff(x)))
                for abs_term in map(_without_sign, bent)
                if abs_term.as_independent(x, as_Add=False)[0] != 1
            ]
            if scaled:
                self.note(
                    'Factores constantes' if len(scaled) > 1 else 'Factor constante',
                    scaled,
                    'Un número que multiplica se conserva: (k·f)′ = k·f′.',
                )
        values = {term: term.diff(x) for term in powers}
        self.parts(others, values)
        total = Add(*values.values())
        why = 'Se deriva término a término.'
        if constants:
            why += f' {spoken(abs(constants[0]) if constants[0].is_number else constants[0])} no cambia con {x}: su derivada es 0.'
        self.note('Regla de la suma', [(_prime(f), L(total))], why)
        return total

    def parts(self, functions, values):
        """Differentiates the parts of something bigger: simple ones share a line, the others tell their own story."""
        simple = [part for part in functions if self.is_simple(part)]
        composed = [part for part in functions if part not in simple]
        if len(simple) > 2 or (not self.detail and len(functions) > 1):
            self.quiet += 1
            together = simple if self.detail else functions
            for part in together:
                values[part] = self.of(part)
            self.quiet -= 1
            self.note(
                'Derivar cada parte', [(_prime(part), L(simplest(values[part]))) for part in together if part != self.x]
            )
        for part in simple + composed:
            if part not in values:
                values[part] = self.of(part)

    def product(self, f):
        factors = f.as_ordered_factors()
        factors = sorted(
            (factor for factor in factors if factor.has(self.x)), key=lambda factor: not factor.is_polynomial(self.x)
        )
        values = {}
        self.parts(factors, values)
        told, terms = [], []
        for factor in factors:
            others = [other for other in factors if other != factor]
            told.append(' '.join([_factor_latex(other) if other != factor else _prime(other) for other in factors]))
            terms.append(values[factor] * Mul(*others))
        total = Add(*terms)
        why = '(f·g)′ = f′·g + f·g′: se deriva un factor cada vez y el otro se deja igual.'
        if len(factors) > 2:
            why = 'Se deriva un factor cada vez y los demás se dejan igual.'
        self.note(
            'Regla del producto', [(_prime(f), ' + '.join(told), sum_of([L(term) for term in terms if term != 0]))], why
        )
        return total

    def quotient(self, f, above, below):
        values = {}
        parts = [part for part in (above, below) if part.has(self.x) and part != self.x]
        if all(self.is_simple(part) for part in parts) and len(parts) == 2:
            self.quiet += 1
            values = {part: self.of(part) for part in parts}
            self.quiet -= 1
            self.note('Derivar arriba y abajo', [(_prime(part), L(values[part])) for part in parts])
        else:
            self.parts(parts, values)
        up, down = values.get(above, above.diff(self.x)), values.get(below, below.diff(self.x))
        if above.has(self.x):
            first, second = _product_latex(up, below), _product_latex(above, down)
            numerator = sum_of([first, '- ' + second] if not second.startswith('-') else [first, second[1:].strip()])
            why = '(f/g)′ = (f′·g − f·g′)/g². Al restar, el orden importa: primero va la derivada de arriba.'
        else:
            self.note(
                'Regla del cociente',
                [(_prime(f), L(-above * down / below**2))],
                'Con un número k arriba, (k/g)′ = −k·g′/g².',
            )
            return -above * down / below**2
        self.note('Regla del cociente', [(_prime(f), rf'\frac{{{numerator}}}{{{L(below**2)}}}')], why)
        return (up * below - above * down) / below**2

    def power(self, f):
        base, exponent = f.args
        if not exponent.has(self.x):
            outer = exponent * Pow(base, exponent - 1)
            root = exponent == S.Half
            return self.joined_chain(
                f,
                outer,
                base,
                'Cadena en la raíz' if root else 'Regla de la cadena',
                (
                    'La derivada de √u es u′/(2√u).'
                    if root
                    else 'Se deriva la potencia sin tocar lo de dentro, y se multiplica por la derivada de lo de dentro.'
                ),
            )
        if not base.has(self.x):
            outer = f * sp.log(base)
            return self.joined_chain(
                f,
                outer,
                exponent,
                'Cadena en la exponencial',
                'La exponencial se repite, por el logaritmo de su base y por la derivada del exponente.',
            )
        return self.both_depend(f, base, exponent)

    def chain(self, f, known, inner):
        why = {
            sp.exp: 'La exponencial se repite, multiplicada por la derivada de su exponente.',
            sp.log: 'La derivada de ln u es u′/u.',
        }.get(
            type(f),
            'Se deriva la función de fuera sin tocar lo de dentro, y se multiplica por la derivada de lo de dentro.',
        )
        return self.joined_chain(f, known.gives(inner), inner, 'Cadena en ' + known.short, why)

    def joined_chain(self, f, outer, inner, title, why):
        if self.is_simple(inner):
            self.quiet += 1
            slope = self.of(inner)
            self.quiet -= 1
            if slope != 1 and inner.as_independent(self.x, as_Add=False)[1] != self.x:
                self.note('Derivar lo de dentro', [(_prime(inner), L(slope))])
        else:
            slope = self.of(inner)
        total = outer * slope
        sides = [_prime(f)]
        if abs(outer.as_coeff_Mul()[0]) != 1 and abs(slope.as_coeff_Mul()[0]) != 1 or slope.is_Add:
            sides.append(rf'{_factor_latex(outer)} \cdot {_factor_latex(slope)}')
        if len(sides) == 1 or self.quiet or f.is_Function:
            sides.append(L(total))
        self.note(title, [tuple(sides)], why)
        return total

    def both_depend(self, f, base, exponent):
        self.quiet += 1
        logarithm = exponent * sp.log(base)
        inner = simplest(self.of(exponent) * sp.log(base) + exponent * self.of(base) / base)
        self.quiet -= 1
        x = self.x
        if self.lines or self.quiet:
            self.note(
                'Escribir como exponencial',
                [(L(f), f'e^{{{L(logarithm)}}}')],
                f'La {x} está en la base y en el exponente: no sirve la regla de la potencia.',
            )
            self.note('Cadena en la exponencial', [(_prime(f), L(f * inner))])
            return f * inner
        y = 'y' if x.name != 'y' else 'z'
        self.note(
            'Tomar logaritmos',
            [(rf'{y} = {L(f)} \;\Rightarrow\; \ln {y} = {L(logarithm)}',)],
            f'La {x} está en la base y en el exponente: no sirve la regla de la potencia ni la de la exponencial. Se supone {spoken(base)} > 0.',
        )
        self.note(
            'Derivar los dos lados',
            [(rf"\frac{{{y}'}}{{{y}}}", L(inner))],
            f'A la izquierda, cadena, porque {y} depende de {x}; a la derecha, regla del producto.',
        )
        self.note(
            f'Despejar {y}′',
            [(f"{y}'", rf'{y}\, {_factor_latex(inner)}', L(f * inner))],
            f'Se cambia {y} por su valor para que la respuesta quede en {x}.',
        )
        return f * inner

    def without_method(self, f):
        value = sp.diff(f, self.x)
        if value.has(sp.Derivative, sp.Subs):
            raise UserError(f'No conozco la derivada de {to_text(f)}.')
        self.note(
            'Derivada conocida',
            [(_prime(f), L(value))],
            'No es de la tabla de clase: se toma de la de funciones especiales.',
        )
        return value


def _order(request):
    order = request.get('order') or 1
    if int(order) != order or not 1 <= order <= HIGHEST_ORDER:
        raise UserError(f'El orden de la derivada debe ser un número entero de 1 a {HIGHEST_ORDER}.')
    return int(order)


def _one_after_another(derivatives, told, x):
    names = ['', 'Primera', 'Segunda', 'Tercera', 'Cuarta', 'Quinta', 'Sexta']
    steps = []
    for k, value in enumerate(derivatives[1:], 1):
        mark = "'" * k if k < 4 else f'^{{({k})}}'
        title = f'{names[k]} derivada' if k < len(names) else f'Derivada {k}.ª'
        rules = [line['title'] for line in told[k - 1] if line['title'].startswith(('Regla', 'Cadena'))]
        steps.append(step(title, equal(f'f{mark}({L(x)})', L(value)), f'{rules[-1]}.' if rules else None))
    return steps[-MOST_STEPS:]


def _what_was_joined(raw, found):
    if raw.is_Add and found.is_Mul:
        shared = [
            factor
            for factor in found.args
            if not factor.is_Add and not factor.is_number and not fraction(factor)[1].has(*factor.free_symbols)
        ]
        text = spoken(Mul(*shared))
        if shared and len(text) <= 20:
            return f'Los {"dos " if len(raw.args) == 2 else ""}términos tienen el factor {text}.'
    return None


def _without_sign(term):
    return -term if term.as_coeff_Mul()[0] < 0 else term


def _is_monomial(term, x):
    rest = term.as_independent(x, as_Add=False)[1]
    return rest == x or (rest.is_Pow and rest.base == x and rest.exp.is_Integer and rest.exp > 0)


def _grouped(f):
    text = L(f)
    return rf'\left({text}\right)' if not f.is_Symbol else text


def _prime(f):
    return _grouped(f) + "'"


def _factor_latex(f):
    text = L(f)
    return rf'\left({text}\right)' if f.is_Add or text.startswith('-') else text


def _product_latex(a, b):
    if a == 1 or b == 1:
        other = b if a == 1 else a
        return _factor_latex(other) if other.is_Add else L(other)
    if 0 in (a, b):
        return '0'
    return L(Mul(*Mul.make_args(a), *Mul.make_args(b), evaluate=False)) if a.is_Add or b.is_Add else L(a * b)
