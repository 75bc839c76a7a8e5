"""Works out a derivative. Each method answers for one way of putting functions together; what it finds is told as it
goes: the parts first, then the rule that joins them."""

from dataclasses import dataclass, field

import sympy as sp
from sympy import Add, Mul, Pow, S

from tv_board import equal, rows, width
from tv_core import UserError, factor_latex, simplest, spoken, step, to_latex as L, to_text
from tv_diff_latex import primed, product_latex
from tv_diff_table import TABLE
from tv_forms import fraction
from tv_integral_moves import bracketed
from tv_print import sum_of

# How the titles of the named rules begin.
RULE, CHAIN = 'Regla', 'Cadena'
POWER = (f'{RULE} de la potencia', 'El exponente pasa a multiplicar y baja en 1.')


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


class DerivativeBoard:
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
                [(primed(f), L(constant * inner))],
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
                    [(primed(f), L(value))],
                    f'La {spoken(x)} tiene exponente 1: solo queda lo que la multiplica.',
                    simple=True,
                )
        elif f.is_Add:
            self.note('Derivar el polinomio', [(primed(f), L(value))], simple=True)
        elif rest.is_Pow and rest.base == x:
            if rest.exp == S.Half:
                self.note(
                    'Derivada de la raíz', [(primed(f), L(value))], 'La raíz es una potencia: x^(1/2).', simple=True
                )
            elif rest.exp.is_Integer and rest.exp > 0:
                self.note(POWER[0], [(primed(f), L(value))], POWER[1], simple=True)
            else:
                if not rest.exp.is_Rational:
                    value = f / rest * rest.exp * x ** (rest.exp - 1)  # SymPy would leave n·xⁿ/x
                elif rest.exp < 0 or rest.exp.p == 1 or rest.exp.q != 2:
                    scale = f'{bracketed(f / rest)} ' if f != rest else ''
                    self.note(
                        'Escribir como potencia',
                        [(L(f), f'{scale}{L(x)}^{{{L(rest.exp)}}}')],
                        'Así sirve la regla de la potencia.',
                    )
                self.note(POWER[0], [(primed(f), L(value))], POWER[1], simple=True)
        elif rest.is_Pow and rest.base is not S.Exp1:
            value = f * sp.log(rest.base)
            self.note(
                'Exponencial de base a',
                [(primed(f), L(value))],
                'Con base distinta de e aparece el logaritmo de la base: (aˣ)′ = aˣ·ln a.',
                simple=True,
            )
        else:
            known = TABLE[type(rest)]
            value = (f / rest) * known.gives(x)
            self.note('Derivada ' + known.name, [(primed(f), L(value))], known.why, simple=True)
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
                    (primed(rest), L(rest.diff(x)))
                    for rest in dict.fromkeys(term.as_independent(x, as_Add=False)[1] for term in bent)
                ],
                POWER[1],
                simple=True,
            )
            scaled = [
                (primed(abs_term), L(abs_term.diff(x)))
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
        self.note(f'{RULE} de la suma', [(primed(f), L(total))], why)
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
                'Derivar cada parte', [(primed(part), L(simplest(values[part]))) for part in together if part != self.x]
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
            told.append(' '.join([factor_latex(other) if other != factor else primed(other) for other in factors]))
            terms.append(values[factor] * Mul(*others))
        total = Add(*terms)
        why = '(f·g)′ = f′·g + f·g′: se deriva un factor cada vez y el otro se deja igual.'
        if len(factors) > 2:
            why = 'Se deriva un factor cada vez y los demás se dejan igual.'
        self.note(
            f'{RULE} del producto',
            [(primed(f), ' + '.join(told), sum_of([L(term) for term in terms if term != 0]))],
            why,
        )
        return total

    def quotient(self, f, above, below):
        values = {}
        parts = [part for part in (above, below) if part.has(self.x) and part != self.x]
        if all(self.is_simple(part) for part in parts) and len(parts) == 2:
            self.quiet += 1
            values = {part: self.of(part) for part in parts}
            self.quiet -= 1
            self.note('Derivar arriba y abajo', [(primed(part), L(values[part])) for part in parts])
        else:
            self.parts(parts, values)
        up, down = values.get(above, above.diff(self.x)), values.get(below, below.diff(self.x))
        if above.has(self.x):
            first, second = product_latex(up, below), product_latex(above, down)
            numerator = sum_of([first, '- ' + second] if not second.startswith('-') else [first, second[1:].strip()])
            why = '(f/g)′ = (f′·g − f·g′)/g². Al restar, el orden importa: primero va la derivada de arriba.'
        else:
            self.note(
                f'{RULE} del cociente',
                [(primed(f), L(-above * down / below**2))],
                'Con un número k arriba, (k/g)′ = −k·g′/g².',
            )
            return -above * down / below**2
        self.note(f'{RULE} del cociente', [(primed(f), rf'\frac{{{numerator}}}{{{L(below**2)}}}')], why)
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
                f'{CHAIN} en la raíz' if root else f'{RULE} de la cadena',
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
                f'{CHAIN} en la exponencial',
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
        return self.joined_chain(f, known.gives(inner), inner, f'{CHAIN} en {known.short}', why)

    def joined_chain(self, f, outer, inner, title, why):
        if self.is_simple(inner):
            self.quiet += 1
            slope = self.of(inner)
            self.quiet -= 1
            if slope != 1 and inner.as_independent(self.x, as_Add=False)[1] != self.x:
                self.note('Derivar lo de dentro', [(primed(inner), L(slope))])
        else:
            slope = self.of(inner)
        total = outer * slope
        sides = [primed(f)]
        if abs(outer.as_coeff_Mul()[0]) != 1 and abs(slope.as_coeff_Mul()[0]) != 1 or slope.is_Add:
            sides.append(rf'{factor_latex(outer)} \cdot {factor_latex(slope)}')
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
            self.note(f'{CHAIN} en la exponencial', [(primed(f), L(f * inner))])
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
            [(f"{y}'", rf'{y}\, {factor_latex(inner)}', L(f * inner))],
            f'Se cambia {y} por su valor para que la respuesta quede en {x}.',
        )
        return f * inner

    def without_method(self, f):
        value = sp.diff(f, self.x)
        if value.has(sp.Derivative, sp.Subs):
            raise UserError(f'No conozco la derivada de {to_text(f)}.')
        self.note(
            'Derivada conocida',
            [(primed(f), L(value))],
            'No es de la tabla de clase: se toma de la de funciones especiales.',
        )
        return value


def _without_sign(term):
    return -term if term.as_coeff_Mul()[0] < 0 else term


def _is_monomial(term, x):
    rest = term.as_independent(x, as_Add=False)[1]
    return rest == x or (rest.is_Pow and rest.base == x and rest.exp.is_Integer and rest.exp > 0)
