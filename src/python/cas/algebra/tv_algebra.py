"""Plain algebra: evaluating, simplifying, multiplying out, factoring, whole numbers, definitions."""

import math

import sympy as sp
from sympy import Mul, Pow, Rational, S
from sympy.functions.elementary.trigonometric import InverseTrigonometricFunction, TrigonometricFunction

from tv_board import equal, rows
from tv_core import (
    UserError,
    add_definition,
    freed,
    parse,
    result,
    same_value,
    simplest,
    split_top,
    spoken,
    step,
    steps_ending_in,
    sym,
    to_latex as L,
    to_text,
    typed_latex,
    variable_of,
)
from tv_exact import exact_number
from tv_foreign_text import UNFIT
from tv_forms import effort, fraction, shortest_number
from tv_fractions import split_fraction, written
from tv_matrix import told_system
from tv_measure import size_of
from tv_perfect_powers import out_of_roots
from tv_print import sum_of
from tv_reading import current, letters_held
from tv_solutions import listed
from tv_solve import truth
from tv_syntax import names_in
from tv_values import can_replace

LARGEST_TO_FACTOR = 10**40
MOST_TERMS = 2000


def op_evaluate(request):
    """The value of a line: exact, or decimal when `mode` asks for it."""
    told = told_system(str(request.get('expr', '')), request.get('mode') == 'decimal')
    if told is not None:
        return told
    expression = _line_of(request.get('expr', ''))
    typed = typed_latex(request['expr'])
    # ans = 0, or eq where that holds x² = 4
    if isinstance(expression, (sp.core.relational.Relational, sp.And)) and request.get('typed'):
        current.warnings = []
        return current.answer({**request, 'op': 'solve'})
    # A lone letter is one of these, too.
    if isinstance(expression, sp.logic.boolalg.Boolean):
        return truth(expression, request['expr'])
    if isinstance(expression, sp.MatrixBase):
        found = expression.applyfunc(_settled)
        if request.get('mode') == 'decimal':
            found = found.applyfunc(_rounded)
        return result(found, inputLatex=typed)
    if not isinstance(expression, sp.Expr):
        raise UserError('Escribe una sola expresión.')
    found = _settled(expression)
    if found is S.NaN or found.has(S.NaN):
        raise UserError('El resultado es una indeterminación: no tiene valor.')
    if found is S.ComplexInfinity:
        raise UserError('No se puede dividir entre cero.')
    if request.get('mode') == 'decimal':
        found = _rounded(found)
    if request.get('typed') and _can_be_cancelled(found):
        return op_simplify(request)
    return result(found, inputLatex=typed)


def _line_of(text):
    """What a line stands for. An equation is there to be solved also where the x of now has no place in it: 1/x = 2."""
    try:
        return parse(text)
    except UserError:
        with freed(letters_held()):
            line = parse(text)
        if isinstance(line, sp.core.relational.Relational):
            return line
        raise


def _can_be_cancelled(quotient):
    """Whether a quotient of polynomials has a shorter form: to give it back as it was would be no answer."""
    letters = quotient.free_symbols
    if not letters or quotient.is_polynomial(*letters) or not quotient.is_rational_function(*letters):
        return False
    has_common_factor = bool(sp.gcd(*sp.fraction(quotient)).free_symbols)
    return has_common_factor or sp.count_ops(sp.factor(quotient)) < sp.count_ops(quotient)


def op_simplify(request):
    expression = _expression(request)
    typed = typed_latex(request['expr'])
    found = _shortest(out_of_roots(expression))
    steps = _cancelling(expression, found, typed)
    if not steps and found != expression:
        steps = [step('Forma más corta', equal(typed, L(found)), _identity(expression, found))]
    warnings = []
    if same_value(found, expression) is False:
        found, steps, warnings = expression, [], ['No encontré una forma más sencilla que sea segura.']
    return result(found, steps=steps_ending_in(steps, L(found)), warnings=warnings, inputLatex=typed)


def op_expand(request):
    expression = _expression(request)
    for power in expression.atoms(Pow):
        if power.base.is_Add and power.exp.is_Integer:
            letters = len(power.base.args)
            if sp.binomial(abs(power.exp) + letters - 1, letters - 1) > MOST_TERMS:
                raise UserError('El desarrollo tendría demasiados términos.')
    found = sp.expand(expression)
    if found.has(sp.sin, sp.cos, sp.tan) and found == expression:
        found = sp.expand_trig(expression)
    if found.has(sp.log) and found == expression:
        found = sp.expand_log(expression, force=True)
    warnings = []
    if not can_replace(found, expression):
        insides = sorted({part.args[0] for part in found.atoms(sp.log) if part.free_symbols}, key=str)
        if not insides:
            raise UserError(UNFIT)
        warnings.append(f'Vale si {listed([f"{spoken(inside)} > 0" for inside in insides])}.')
    typed = typed_latex(request['expr'])
    return result(found, steps=_product_told(expression, found), warnings=warnings, inputLatex=typed)


def op_factor(request):
    expression = _expression(request)
    if expression.is_Integer:
        return op_factorint(request)
    found = sp.factor(expression)
    if found == expression or not found.is_Mul and not found.is_Pow:
        better = sp.factor_terms(expression)
        found = better if better.is_Mul else found
    warnings = []
    if found == expression and expression.is_Add:
        warnings.append('No se puede factorizar con números racionales.')
    typed = typed_latex(request['expr'])
    return result(
        found, steps=steps_ending_in(_factoring(expression, found), L(found)), warnings=warnings, inputLatex=typed
    )


def op_apart(request):
    """Partial fractions."""
    expression = _expression(request)
    x = variable_of(request, expression)
    typed = typed_latex(request['expr'])
    if not expression.is_rational_function(x) or not fraction(sp.together(expression))[1].has(x):
        raise UserError(f'Hace falta un cociente de polinomios en {spoken(x)}.')
    found = split_fraction(expression, x)
    if found is None:
        simple = sp.factor(expression)
        base = sp.Poly(fraction(simple)[1], x).factor_list()[1][0][0]
        is_simple = base.degree() == 1 or base.degree() == 2 and base.discriminant().is_negative
        said = 'Ya es una fracción simple: no se puede' if is_simple else 'Con números racionales no se puede'
        return result(simple, warnings=[f'{said} separar más.'], inputLatex=typed)
    shown = written(found)
    return result(found.total, latex=shown, steps=steps_ending_in(list(found.steps), shown), inputLatex=typed)


def op_gcd(request):
    return _common(request, sp.gcd, 'máximo común divisor', 'mcd')


def op_lcm(request):
    return _common(request, sp.lcm, 'mínimo común múltiplo', 'mcm')


def op_isprime(request):
    n = _whole(request)
    prime = sp.isprime(n)
    if prime:
        steps = [step('Es primo', rf'{L(n)}\ \text{{es primo}}', 'Solo es divisible entre 1 y él mismo.')]
    elif n < 2:
        steps = [step('No es primo', rf'{L(n)}\ \text{{no es primo}}', 'Los números primos empiezan en el 2.')]
    else:
        divisor = next((d for d in sp.primerange(2, 10000) if n % d == 0), None)
        formula = equal(L(n), rf'{divisor} \cdot {n // divisor}') + r'\ \Rightarrow\ ' if divisor else ''
        steps = [step('Buscar un divisor', rf'{formula}{L(n)}\ \text{{no es primo}}')]
    text = 'es primo' if prime else 'no es primo'
    latex = rf'{L(n)}\ \text{{{text}}}'
    return result(
        S.true if prime else S.false, text=f'{n} {text}', latex=latex, numeric=False, steps=steps, inputLatex=L(n)
    )


def op_factorint(request):
    n = _whole(request)
    if abs(n) > LARGEST_TO_FACTOR and not sp.isprime(abs(n)):
        factors = sp.factorint(n, limit=10**6)
        if any(factor > LARGEST_TO_FACTOR and not sp.isprime(factor) for factor in factors):
            raise UserError('El número es demasiado grande para factorizarlo.')
    factors = sp.factorint(n)
    if abs(n) < 2 or len(factors) == 1 and next(iter(factors.values())) == 1 and n > 0:
        return result(n, text=str(n), latex=L(n), inputLatex=L(n), warnings=[f'{n} ya es primo.'] if abs(n) > 1 else [])
    powers = [(prime, times) for prime, times in sorted(factors.items())]
    sign, powers = ('-', powers[1:]) if n < 0 else ('', powers)
    latex = sign + r' \cdot '.join(f'{prime}^{{{times}}}' if times > 1 else str(prime) for prime, times in powers)
    text = sign + '*'.join(f'{prime}^{times}' if times > 1 else str(prime) for prime, times in powers)
    divisions, rest = [], abs(int(n))
    for prime, times in powers:
        for _ in range(times):
            divisions.append(rf'{rest} & {prime}')
            rest //= prime
    steps = []
    if 1 < len(divisions) <= 12 and abs(n) < 10**9:
        table = r'\begin{array}{r|l}' + r' \\ '.join([*divisions, '1 &']) + r'\end{array}'
        steps.append(
            step(
                'Dividir entre primos',
                table,
                'Se empieza por el primo más pequeño que divide, y se repite hasta llegar a 1.',
            )
        )
    steps.append(step('Escribir con potencias', equal(L(n), latex)))
    return result(n, text=text, latex=latex, numeric=False, steps=steps, inputLatex=L(n))


def op_nsimplify(request):
    """The exact number behind a decimal: 0.333333333 → 1/3, 1.41421356 → √2."""
    expression = _expression(request)
    values = [body for name, (_, body) in current.definitions.items() if name in names_in(request['expr'])]
    typed = ' '.join([request['expr'], *values])
    found = exact_number(expression, typed) if expression.is_Rational else expression
    warnings = []
    if found == expression and expression.is_Rational and expression.q > 10**6:
        warnings.append('No encontré un número exacto sencillo con este valor.')
    return result(found, warnings=warnings, inputLatex=typed_latex(request['expr']))


def op_define(request):
    """Checks a definition: the notebook keeps it only when this succeeds."""
    name, params = str(request.get('name') or ''), [str(param) for param in request.get('params') or []]
    body = str(request.get('body') or '')
    add_definition(name, params, body)
    letters = {param: sym(param) for param in params}
    with freed(letters_held()):
        kept = parse(body, letters)
    is_relation = isinstance(kept, sp.core.relational.Relational)
    value, sign = kept, ':' if is_relation else ' ='
    try:
        value = kept if is_relation else parse(body, letters)
    except UserError as problem:  # u = 1/x while x is 0
        if sym(name) in kept.free_symbols:
            raise
        current.warnings.append(f'Con los valores de ahora: {problem}')
    shown = [kept] if value == kept else [kept, value]  # s = a² + 1 = 10
    head = f'{name}({", ".join(params)})' if params else name
    head_latex = L(sym(name)) + (rf'\left({", ".join(L(sym(param)) for param in params)}\right)' if params else '')
    return result(
        value,
        text=f'{head}{sign} {" = ".join(map(to_text, shown))}',
        latex=f'{head_latex}{sign} {" = ".join(map(L, shown))}',
        numeric=False,
        inputLatex=f'{head_latex}{sign} {typed_latex(body, letters)}',
    )


def _expression(request):
    expression = parse(request.get('expr', ''))
    if isinstance(expression, sp.MatrixBase):
        raise UserError('Esta operación es para expresiones, no para matrices.')
    if not isinstance(expression, sp.Expr):
        raise UserError('Escribe una expresión, no una ecuación.')
    return expression


def _shortest(expression):
    if expression.is_rational_function() and expression.free_symbols:
        above, below = fraction(sp.cancel(expression))
        return min(above, sp.factor(above), key=effort) / sp.factor(below)
    forms = [expression, simplest(expression)]
    rewritings = [sp.simplify]
    if not expression.free_symbols:
        rewritings += [lambda form: sp.expand(sp.radsimp(sp.sqrtdenest(form))), _recognised]
    if current.unit:
        rewritings.append(_in_radians)
    if expression.has(sp.log):
        rewritings += [lambda form: sp.expand_log(form, force=True), lambda form: sp.logcombine(form, force=True)]
        rewritings.append(_with_bars)
        rewritings.append(lambda form: sp.logcombine(form, force=True).replace(sp.log, lambda u: sp.log(sp.cancel(u))))
        ten = sp.log(10)  # log x + log y has it below each term
        rewritings.append(lambda form: sp.logcombine(sp.expand(form * ten), force=True) / ten)
    for rewrite in rewritings:
        try:
            form = rewrite(expression)
        except (NotImplementedError, ValueError, TypeError, RecursionError):
            continue
        if _has_log_above(form) and not _has_log_above(expression):  # ln((100x)^(1/ln 10))
            continue
        if can_replace(form, expression) and (expression.has(sp.Piecewise) or not form.has(sp.Piecewise)):
            forms.append(form)
    return min(forms, key=lambda form: effort(_as_shown(form)))


def _in_radians(expression):
    """In degrees, 2x is an angle of πx/90, and only letters that count radians show that it is twice that of x."""
    letters, unit = expression.free_symbols, current.unit
    form = expression.xreplace({letter: letter / unit for letter in letters})
    shortest = min(simplest(form), sp.simplify(form), key=effort)
    return shortest.xreplace({letter: letter * unit for letter in letters})


def _as_shown(expression):
    """In degrees, the angle that is written 2x is πx/90, and the arc sine is one of radians."""
    unit = current.unit
    if not unit:
        return expression
    in_degrees = expression.replace(
        lambda part: isinstance(part, TrigonometricFunction), lambda part: part.func(part.args[0] / unit)
    )
    return in_degrees.replace(lambda part: isinstance(part, InverseTrigonometricFunction), lambda part: part * unit)


def _with_bars(expression):
    """ln x² as 2·ln|x|."""
    return expression.replace(
        lambda part: isinstance(part, sp.log) and part.args[0].is_Pow and part.args[0].exp.is_even,
        lambda part: part.args[0].exp * sp.log(sp.Abs(part.args[0].base)),
    )


def _recognised(number):
    """The short fraction, root or multiple of π that a modest formula equals to ninety digits, if there is one."""
    sizes = [max(abs(part.p), part.q) for part in number.atoms(Rational)]
    powers = [part.exp for part in number.atoms(Pow)]
    if effort(number) > 80 or max(sizes, default=0) > 1000 or not all(n.is_Rational and abs(n) <= 6 for n in powers):
        return number  # tanh 1000 and 1 + 2⁻⁹⁰⁰ agree with 1 as well
    value = None if number.has(sp.exp, sp.sinh, sp.cosh, sp.tanh, sp.erf) else size_of(number)
    if value is None:
        return number
    plain, square, turns = (Rational(float(x)).limit_denominator(1000) for x in (value, value**2, value / math.pi))
    guesses = (plain, sp.sqrt(square) * (1 if value > 0 else -1), turns * sp.pi)
    return next((guess for guess in guesses if size_of(number - guess) == 0), number)


def _has_log_above(form):
    return any(power.exp.has(sp.log) for power in form.atoms(Pow))


def _settled(expression):
    """What a line comes to: numbers in their shortest form, fractions put together when that is shorter."""
    if not expression.free_symbols:
        return shortest_number(expression)
    return simplest(expression)


def _rounded(expression):
    return expression.evalf(15)


def _cancelling(expression, found, typed):
    """Factors above and below, and what is cancelled."""
    if not expression.is_rational_function() or not expression.free_symbols:
        return []
    above, below = fraction(sp.together(expression))
    if below == 1 or not below.free_symbols:
        return []
    steps, top, bottom = [], sp.factor(above), sp.factor(below)
    common = sp.gcd(above, below)
    joined = rf'\frac{{{L(top)}}}{{{L(bottom)}}}'
    if expression.is_Add:
        steps.append(step('Denominador común', equal(typed, rf'\frac{{{L(sp.expand(above))}}}{{{L(below)}}}')))
    if common.free_symbols:
        if joined != typed:
            steps.append(
                step(
                    'Factorizar arriba y abajo',
                    equal('' if steps else typed, joined),
                    'Solo se pueden cancelar factores, nunca sumandos.',
                )
            )
        steps.append(
            step('Cancelar el factor común', equal('', L(found)), f'Vale donde {spoken(sp.factor(common))} ≠ 0.')
        )
    elif steps and not steps_ending_in(steps, L(found)):
        steps.append(step('Simplificar', equal('', L(found))))
    return steps


def _identity(expression, found):
    if out_of_roots(expression) != expression:
        return 'El radicando es una potencia exacta. Una raíz de índice par nunca es negativa: √(a²) = |a|.'
    if expression.has(sp.sin, sp.cos, sp.tan):
        return 'Se usan identidades como sen² x + cos² x = 1 y las del ángulo doble.'
    if expression.has(sp.log):
        return 'Se usan las propiedades de los logaritmos.'
    return None


def _product_told(expression, found):
    """The notable product that was used, when the whole expression is one."""
    if found == expression:
        return []
    if expression.is_Pow and expression.base.is_Add and len(expression.base.args) == 2 and expression.exp in (2, 3):
        a, b = expression.base.as_ordered_terms()
        sign = '-' if b.could_extract_minus_sign() else '+'
        b = -b if sign == '-' else b
        A, B = (_grouped(term) for term in (a, b))
        if expression.exp == 2:
            title, middle = 'Cuadrado de un binomio', rf'{A}^2 {sign} 2 \cdot {A} \cdot {B} + {B}^2'
            why = 'El cuadrado del primero, el doble del primero por el segundo y el cuadrado del segundo.'
        else:
            title, middle = (
                'Cubo de un binomio',
                rf'{A}^3 {sign} 3 \cdot {A}^2 \cdot {B} + 3 \cdot {A} \cdot {B}^2 {sign} {B}^3',
            )
            why = 'Los coeficientes 1, 3, 3, 1 son los del triángulo de Pascal.'
        return steps_ending_in([step(title, equal(L(expression), middle, L(found)), why)], L(found))
    if expression.is_Pow and expression.base.is_Add and len(expression.base.args) == 2:
        return steps_ending_in(
            [
                step(
                    'Binomio de Newton',
                    equal(L(expression), L(found)),
                    'Los coeficientes son los números combinatorios: la fila del exponente en el triángulo de Pascal.',
                )
            ],
            L(found),
        )
    factors = [factor for factor in Mul.make_args(expression) if factor.is_Add]
    if (
        not expression.is_Mul
        or len(factors) not in (1, 2)
        or any(part.is_Pow and part.base.is_Add for part in expression.args)
    ):
        return []
    rest = Mul(*(part for part in expression.args if part not in factors))
    first, second = factors if len(factors) == 2 else (rest, factors[0])
    if len(factors) == 2 and rest == 1 and len(first.args) == len(second.args) == 2 and len(found.args) == 2:
        return [
            step(
                'Suma por diferencia',
                equal(L(expression), L(found)),
                '(a + b)(a − b) = a² − b²: los productos cruzados se cancelan.',
            )
        ]
    terms = [
        L(a * b * (rest if len(factors) == 2 else 1))
        for a in (first.as_ordered_terms() if first.is_Add else [first])
        for b in second.as_ordered_terms()
    ]
    if len(terms) > 9:
        return []
    why = (
        'Cada término de un paréntesis multiplica a todos los del otro.'
        if len(factors) == 2
        else 'Lo de fuera multiplica a todos los términos del paréntesis.'
    )
    told = [step('Propiedad distributiva', equal(L(expression), sum_of(terms)), why)]
    if sum_of(terms) != L(found):
        told.append(step('Reunir términos semejantes', equal('', L(found))))
    return steps_ending_in(told, L(found))


def _grouped(term):
    return L(term) if term.is_Symbol or term.is_Integer else rf'\left({L(term)}\right)'


def _factoring(expression, found):
    """Common factor first, then what the rest is known by."""
    if found == expression or not expression.is_Add:
        return []
    steps, common, rest = [], *_common_factor(expression)
    if common != 1:
        steps.append(
            step(
                'Sacar factor común',
                equal(L(expression), rf'{L(common)} \left({L(rest)}\right)'),
                f'Todos los términos tienen el factor {spoken(common)}.',
            )
        )
        if steps_ending_in(steps, L(found)):
            return steps
    title, why = _known_pattern(rest)
    steps.append(step(title, equal('' if steps else L(expression), L(found)), why))
    return steps


def _common_factor(expression):
    content, rest = (
        sp.factor_terms(expression).as_independent(sp.Add, as_Add=False)
        if sp.factor_terms(expression).is_Mul
        else (S.One, expression)
    )
    return (content, sp.cancel(expression / content)) if not rest.is_Pow else (S.One, expression)


def _known_pattern(rest):
    letters = rest.free_symbols
    terms = rest.as_ordered_terms()
    if len(terms) == 2:
        signs = [term.could_extract_minus_sign() for term in terms]
        degree = sp.Poly(rest, *letters).total_degree() if rest.is_polynomial(*letters) else 0
        if signs[0] != signs[1] and degree % 2 == 0:
            return 'Diferencia de cuadrados', 'a² − b² = (a + b)(a − b).'
        if degree % 3 == 0 and degree:
            return (
                ('Diferencia de cubos', 'a³ − b³ = (a − b)(a² + ab + b²).')
                if signs[0] != signs[1]
                else ('Suma de cubos', 'a³ + b³ = (a + b)(a² − ab + b²).')
            )
    if len(letters) == 1 and rest.is_polynomial(*letters):
        x = next(iter(letters))
        polynomial = sp.Poly(rest, x)
        if polynomial.degree() == 2:
            a, b, c = polynomial.all_coeffs()
            if b**2 == 4 * a * c:
                return 'Cuadrado perfecto', 'a² ± 2ab + b² = (a ± b)².'
            if a == 1:
                r, s = (-root for root in sp.roots(polynomial, multiple=True))
                return (
                    'Trinomio de segundo grado',
                    f'Dos números que suman {spoken(b)} y multiplicados dan {spoken(c)}: {spoken(r)} y {spoken(s)}.',
                )
            return 'Trinomio de segundo grado', 'Cada raíz r de la ecuación da un factor x − r.'.replace('x', str(x))
        roots = [root for root in sp.roots(polynomial, filter='Z')]
        if roots:
            return (
                'Regla de Ruffini',
                f'{spoken(min(roots, key=abs))} es una raíz: se divide entre el factor que da, y se repite.',
            )
    return 'Factorizar', None


def _common(request, function, name, short):
    pieces = split_top(str(request.get('expr', '')))
    items = [item for piece in pieces for item in _items(parse(piece))]
    if len(items) < 2:
        raise UserError(f'Escribe al menos dos números o polinomios, separados por comas: {short}(12, 18).')
    if any(not isinstance(item, sp.Expr) for item in items) or any(
        item.is_number and not item.is_Integer for item in items
    ):
        raise UserError(f'El {name} es para números enteros o polinomios.')
    found = sp.factor(function(items)) if any(item.free_symbols for item in items) else function(items)
    shown = rf'\operatorname{{{short}}}\left({",".join(L(item) for item in items)}\right)'
    steps = []
    if all(item.is_Integer and 1 < abs(item) < 10**12 for item in items):
        rows_ = [
            equal(
                L(item),
                r' \cdot '.join(
                    f'{prime}^{{{times}}}' if times > 1 else str(prime) for prime, times in sp.factorint(item).items()
                ),
            )
            for item in items
        ]
        steps = [
            step('Descomponer en primos', rows(*rows_)),
            step(
                'Elegir los factores',
                equal(shown, L(found)),
                (
                    'Los factores comunes, con el menor exponente.'
                    if short == 'mcd'
                    else 'Todos los factores, con el mayor exponente.'
                ),
            ),
        ]
    return result(found, steps=steps, inputLatex=shown)


def _items(parsed):
    return list(parsed) if isinstance(parsed, (sp.MatrixBase, sp.Tuple)) else [parsed]


def _whole(request):
    n = parse(request.get('expr', ''))
    if not getattr(n, 'is_Integer', False):
        raise UserError('Hace falta un número entero.')
    return n
