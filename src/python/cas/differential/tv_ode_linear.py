"""Linear differential equations of higher order: characteristic equation, undetermined coefficients, variation of parameters."""

from dataclasses import dataclass

import sympy as sp
from sympy import Add, Mul, S, cos, exp, sin
from sympy.simplify.fu import TR8

from tv_board import equal, rows
from tv_core import simplest, sym, to_latex as L
from tv_ode_steps import Solutions, derivatives, primitive, said, without_bars
from tv_polynomials import polynomial_way
from tv_solutions import Unknown, equation, listed

LETTERS = 'ABDFGHKMNPQRSU'  # C counts constants and E is a number


@dataclass(frozen=True)
class LinearEquation:
    """a₀·y + a₁·y′ + … = g(x); `coefficients` in that order."""

    x: sp.Symbol
    y: sp.Symbol
    coefficients: tuple
    g: sp.Expr

    @property
    def order(self):
        return len(self.coefficients) - 1


def constants(count):
    return tuple(sym(f'C_{i + 1}') for i in range(count))


def constant_coefficients(problem, by_variation=False):
    x, y = problem.x, problem.y
    if any(coefficient.has(x) for coefficient in problem.coefficients):
        return None
    found = Solutions(technique='Lineal con coeficientes constantes', constants=constants(problem.order))
    r = (
        sym('r', True)
        if 'r' not in {symbol.name for c in problem.coefficients for symbol in c.free_symbols}
        else sym('m', True)
    )
    characteristic = Add(*(c * r**k for k, c in enumerate(problem.coefficients)))
    roots = _roots(characteristic, r)
    if roots is None:
        return None
    listed_roots = _root_text(roots, r)
    if problem.g == 0:
        found.add(
            'Ecuación característica',
            equation(characteristic),
            f'Se prueba {y} = e^({r}{x}): cada derivada multiplica por {r}.',
        )
        if sp.factor(characteristic).is_Mul and problem.order > 2:
            found.add('Factorizar', equation(sp.factor(characteristic)))
        found.add('Hallar las raíces', listed_roots)
    else:
        found.add(
            'Ecuación característica',
            rf'{equation(characteristic)} \;\Rightarrow\; {listed_roots}',
            'Primero se resuelve con 0 a la derecha.',
        )
    basis = _basis(roots, x)
    general = _combined(basis, found.constants)
    found.roots_of_letters = any(root.free_symbols for root in roots)
    if any(root.has(sp.Float) for root in roots):
        found.warnings.append('Las raíces de la ecuación característica son valores aproximados.')
    if problem.g == 0:
        found.explicit = [general]
        return found.add('Solución general', said(found, y), _root_note(roots, x))
    found.add('Solución homogénea', f'{y}_h = {L(general)}', _root_note(roots, x))
    particular = None if by_variation else _undetermined(problem, roots, found)
    particular = particular or _variation(problem, [part for part, _ in basis], found)
    if particular is None:
        return None
    found.explicit = [_joined(general, particular)]
    return found.add('Solución general', said(found, y), f'Es la suma {y}_h + {y}_p.')


def _roots(characteristic, r):
    """Every root with how often it counts."""
    roots = {}
    for factor, times in sp.factor_list(characteristic, r)[1]:
        if not factor.has(r):
            continue
        way = polynomial_way(factor, S.Zero, Unknown(r, True), brief=True)
        if way is None or not way.roots:
            return None
        for root in way.roots:
            roots[root] = roots.get(root, 0) + times
    return roots


def _root_text(roots, r):
    parts, done = [], set()
    for root, times in roots.items():
        if root in done:
            continue
        real, imaginary = _parts(root)
        if imaginary != 0 and _mirror(root) in roots:
            done.add(_mirror(root))
            size = abs(imaginary) if imaginary.is_number else imaginary
            text = rf'{L(r)} = {L(real) + " " if real != 0 else ""}\pm {L(size * S.ImaginaryUnit)}'
        else:
            text = f'{L(r)} {chr(92) + "approx" if root.has(sp.Float) else "="} {L(root)}'
        parts.append(
            text + (r'\ \text{(doble)}' if times == 2 else rf'\ \text{{({times} veces)}}' if times > 2 else '')
        )
    return r',\quad '.join(parts)


def _root_note(roots, x):
    notes = []
    if any(_parts(root)[1] != 0 for root in roots):
        notes.append('Con raíces α ± βi, α va a la exponencial y β al seno y al coseno.')
    if any(times > 1 for times in roots.values()):
        notes.append(f'Una raíz repetida da también soluciones multiplicadas por {x}.')
    return ' '.join(notes) or 'Cada raíz r da una solución e^(rx), y se suman con dos constantes.'.replace(
        'dos constantes', 'constantes'
    )


def _basis(roots, x):
    """(solution, the exponential in front of it), in the order in which a textbook writes them."""
    found, done = [], set()
    for root, times in roots.items():
        if root in done:
            continue
        real, imaginary = _parts(root)
        front = exp(real * x)
        for power in range(times):
            if imaginary == 0:
                found.append((x**power * front, front))
            else:
                size = abs(imaginary) if imaginary.is_number else imaginary
                found += [(x**power * front * cos(size * x), front), (x**power * front * sin(size * x), front)]
        done.add(_mirror(root))
    return found


def _parts(root):
    """Real and imaginary part; a root of letters without an i in it counts as real."""
    if not root.free_symbols:
        return root.as_real_imag()
    flat = sp.expand(root)
    return flat.coeff(S.ImaginaryUnit, 0), flat.coeff(S.ImaginaryUnit, 1)


def _mirror(root):
    real, imaginary = _parts(root)
    return real - S.ImaginaryUnit * imaginary if root.free_symbols else sp.conjugate(root)


def _combined(basis, letters):
    """C₁, C₂ … times the solutions, with a shared exponential taken out: e^(−x)(C₁ cos 2x + C₂ sin 2x)."""
    groups = {}
    for letter, (part, front) in zip(letters, basis):
        groups.setdefault(front, []).append(letter * sp.powsimp(part / front))
    return Add(*(front * Add(*parts) for front, parts in groups.items()))


def _joined(general, particular):
    return general + particular


# --- undetermined coefficients -------------------------------------------------------------------------------------


def _shape(term, x):
    """(a, b, k) when the term is a number times xᵏ·e^(ax)·(cos bx or sin bx)."""
    a, b, k = S.Zero, S.Zero, 0
    for factor in Mul.make_args(term):
        base, power = factor.as_base_exp()
        if not factor.has(x):
            continue
        if base == x and power.is_Integer and power > 0:
            k = int(power)
        elif not base.has(x) and power.is_polynomial(x) and sp.degree(power, x) == 1:
            a += power.coeff(x, 1) * (sp.log(base) if base is not S.Exp1 else 1)
        elif (
            isinstance(factor, (cos, sin))
            and b == 0
            and factor.args[0].is_polynomial(x)
            and sp.degree(factor.args[0], x) == 1
            and factor.args[0].subs(x, 0) == 0
        ):
            b = abs(factor.args[0].coeff(x, 1)) if factor.args[0].coeff(x, 1).is_number else factor.args[0].coeff(x, 1)
        else:
            return None
    return a, b, k


def _undetermined(problem, roots, found):
    x, y, g = problem.x, problem.y, problem.g
    flat = sp.expand(g)
    if flat.has(cos, sin) and any(_shape(term, x) is None for term in Add.make_args(flat)):
        flat = sp.expand(TR8(flat))
        if all(_shape(term, x) for term in Add.make_args(flat)):
            found.add(
                'Bajar las potencias',
                f'{L(g)} = {L(flat)}',
                'Los productos de senos y cosenos se escriben como suma de senos y cosenos.',
            )
    groups = {}
    for term in Add.make_args(flat):
        shape = _shape(term, x)
        if shape is None:
            return None
        a, b, k = shape
        groups[(a, b)] = max(groups.get((a, b), 0), k)
    letters = iter(LETTERS)
    guess, unknowns, resonance = S.Zero, [], False
    for (a, b), degree in groups.items():
        times = roots.get(a + b * S.ImaginaryUnit, 0)
        if b == 0:
            times = roots.get(a, 0)
        resonance |= times > 0
        inner = S.Zero
        for wave in [S.One] if b == 0 else [cos(b * x), sin(b * x)]:
            polynomial = S.Zero
            for power in range(degree, -1, -1):
                letter = sym(next(letters))
                unknowns.append(letter)
                polynomial += letter * x**power
            inner += polynomial * wave
        guess += x**times * exp(a * x) * inner
    if len(unknowns) > 10:
        return None
    why = (
        f'El término de la derecha ya está en la homogénea (resonancia), y por eso se multiplica por {x}.'
        if resonance
        else 'Se prueba la misma forma que tiene el lado derecho, con coeficientes por hallar.'
    )
    found.add('Forma de la particular', f'{y}_p = {L(guess)}', why)
    put_in = sp.expand(Add(*(c * part for c, part in zip(problem.coefficients, derivatives(guess, x, problem.order)))))
    values = _match(put_in - flat, unknowns, x)
    if values is None:
        return None
    names = listed([str(letter) for letter in unknowns])
    answers = r',\quad '.join(equation(letter, values[letter]) for letter in unknowns)
    found.add(
        f'Hallar {names}' if len(unknowns) < 5 else 'Hallar los coeficientes',
        rows(f'{L(_gathered(put_in, x))} = {L(flat)}', answers),
        'Se sustituye en la ecuación y se igualan los coeficientes de cada función.',
    )
    return simplest(guess.subs(values))


def _gathered(expression, x):
    """What stands before each function of x, together."""
    groups = {}
    for term in Add.make_args(expression):
        factor, rest = term.as_independent(x, as_Add=False)
        groups[rest] = groups.get(rest, 0) + factor
    return Add(*(sp.factor_terms(factor) * rest for rest, factor in groups.items()))


def _match(difference, unknowns, x):
    groups = {}
    for term in Add.make_args(sp.expand(difference)):
        factor, rest = term.as_independent(x, as_Add=False)
        groups[rest] = groups.get(rest, 0) + factor
    solution = sp.linsolve(list(groups.values()), *unknowns)
    if not solution:
        return None
    values = dict(zip(unknowns, next(iter(solution))))
    return {letter: sp.S.Zero if value in unknowns else value for letter, value in values.items()}


# --- variation of parameters ---------------------------------------------------------------------------------------


def _variation(problem, basis, found):
    if problem.order != 2:
        return None
    x, y = problem.x, problem.y
    y1, y2 = basis
    g = simplest(problem.g / problem.coefficients[-1])
    wronskian = simplest(sp.trigsimp(sp.expand(y1 * sp.diff(y2, x) - y2 * sp.diff(y1, x))))
    found.add(
        'Variación de parámetros',
        rf'{y}_p = u_1 {_grouped(y1)} + u_2 {_grouped(y2)}',
        'Las constantes de la homogénea pasan a ser funciones. Sirve sea cual sea el lado derecho.',
    )
    found.add(
        'Wronskiano',
        equal(
            'W',
            rf'\begin{{vmatrix}}{L(y1)} & {L(y2)}\\ {L(sp.diff(y1, x))} & {L(sp.diff(y2, x))}\end{{vmatrix}}',
            L(wronskian),
        ),
    )
    slopes = [_integrable(-y2 * g / wronskian), _integrable(y1 * g / wronskian)]
    parts = [primitive(slope, x) for slope in slopes]
    found.add(
        'Hallar u₁ y u₂',
        rows(
            rf"u_1' = {L(slopes[0])} \;\Rightarrow\; u_1 = {L(parts[0])}",
            rf"u_2' = {L(slopes[1])} \;\Rightarrow\; u_2 = {L(parts[1])}",
        ),
        'u₁′ = −y₂·g/W y u₂′ = y₁·g/W, con g el lado derecho.',
    )
    particular = sp.expand(parts[0] * y1 + parts[1] * y2)
    tidy = sp.expand(sp.trigsimp(particular)) if particular.has(cos, sin) else particular
    particular = simplest(min(particular, tidy, key=lambda form: form.count_ops()))
    kept = [
        term for term in Add.make_args(sp.expand(particular)) if not any((term / part).is_number for part in (y1, y2))
    ]
    return Add(*kept) if len(kept) < len(Add.make_args(sp.expand(particular))) else particular


def _integrable(f):
    """The integrand in the form that an integral table knows: sin x tan x is 1/cos x − cos x."""
    if not f.has(cos, sin, sp.tan, sp.sec):
        return simplest(sp.powsimp(sp.expand(f)))
    flat = sp.expand(
        sp.together(f.rewrite(cos) if f.has(sp.sec) else f).replace(sp.tan, lambda angle: sin(angle) / cos(angle))
    )
    for angle in {part.args[0] for part in flat.atoms(sin)}:
        flat = sp.expand(flat.subs(sin(angle) ** 2, 1 - cos(angle) ** 2))
    return flat if flat.count_ops() <= f.count_ops() + 6 else simplest(f)


def _grouped(function):
    return rf'\left({L(function)}\right)' if function.is_Add else L(function)


# --- Cauchy–Euler --------------------------------------------------------------------------------------------------


def euler_parts(problem):
    """a₀ and a₁ of x²y″ + a₁xy′ + a₀y = g(x), or None."""
    x = problem.x
    if problem.order != 2:
        return None
    parts = [sp.cancel(problem.coefficients[k] / problem.coefficients[2] * x ** (2 - k)) for k in (0, 1)]
    return None if any(a.has(x) for a in parts) else parts


def cauchy_euler(problem, by_variation=False):
    x, y = problem.x, problem.y
    parts = euler_parts(problem)
    if parts is None:
        return None
    a0, a1 = parts
    found = Solutions(technique='Ecuación de Euler', constants=constants(2))
    r = sym('r', True)
    characteristic = sp.expand(r * (r - 1) + a1 * r + a0)
    roots = _roots(characteristic, r)
    if roots is None:
        return None
    found.add(
        'Probar una potencia',
        rf'{L(y)} = {L(x)}^r \;\Rightarrow\; {equation(characteristic)}',
        f'Cada derivada baja un grado, y el coeficiente lo vuelve a subir: todos los términos llevan {x}^r.',
    )
    found.add('Hallar las raíces', _root_text(roots, r))
    basis = []
    for root, times in roots.items():
        real, imaginary = root.as_real_imag()
        if imaginary == 0:
            basis += [x**real * sp.log(x) ** power for power in range(times)]
        elif imaginary.is_positive:
            basis += [x**real * cos(imaginary * sp.log(x)), x**real * sin(imaginary * sp.log(x))]
    if len(basis) != 2:
        return None
    general = Add(*(letter * part for letter, part in zip(found.constants, basis)))
    note = f'Se toma {x} > 0.' + (f' Una raíz doble da también la solución con ln {x}.' if len(roots) == 1 else '')
    if problem.g == 0:
        found.explicit = [general]
        return found.add('Solución general', said(found, y), note)
    if not by_variation:
        return _in_the_logarithm(problem, (a0, a1 - 1, S.One))
    found.add('Solución homogénea', f'{y}_h = {L(general)}', note)
    found.explicit = [general + without_bars(_variation(problem, basis, found))]
    return found.add('Solución general', said(found, y), f'Es la suma {y}_h + {y}_p.')


def _in_the_logarithm(problem, coefficients):
    """With x = eᵗ an Euler equation has constant coefficients."""
    x, y = problem.x, problem.y
    t = sym('t' if 't' not in (x.name, y.name) else 'u')
    g = sp.powsimp(sp.expand(sp.expand(problem.g / problem.coefficients[2] * x**2).subs(x, exp(t)))).replace(
        sp.log, lambda inside: t if inside == exp(t) else sp.log(inside)
    )
    inner = constant_coefficients(LinearEquation(t, y, coefficients, sp.expand(g)))
    if inner is None:
        return None
    found = Solutions(technique='Ecuación de Euler', constants=inner.constants, warnings=inner.warnings)
    written = equation(
        Add(*(c * letter for c, letter in zip(coefficients, sp.symbols(f"{y} {y}' {y}''", real=True)))), g
    )
    found.add(
        f'Cambio {x} = e^{t}',
        written,
        f'Las derivadas son ahora respecto de {t} = ln {x}: los coeficientes quedan constantes. Se toma {x} > 0.',
    )
    found.steps += inner.steps[:-1]
    found.explicit = [sp.expand(value, deep=False).subs(t, sp.log(x)) for value in inner.explicit]
    return found.add('Deshacer el cambio', said(found, y), f'{t} = ln {x}, y e^({t}) vuelve a ser {x}.')
