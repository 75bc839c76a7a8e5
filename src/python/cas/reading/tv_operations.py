"""What each operation is about: its module, and which letters stay letters there though they hold numbers."""

import re
from dataclasses import dataclass

USUAL = 'xyzt'


@dataclass(frozen=True)
class Operation:
    """A formula: every letter has its value.

    `own` are letters that it is written in, whatever they hold: s in L⁻¹(1/s). `first` are those that it is about sooner
    than others."""

    module: str
    own: str = ''
    first: str = ''

    def own_in(self, text):
        return {*self.own}

    def staying(self, letters, held, named, count=1, is_name=False):
        """Those of `held`, which hold numbers, that stay letters among all the `letters` of a request.

        `named` are the variables that somebody named, and `count` is how many equations there are. `is_name` says that
        nothing but names and numbers was typed."""
        return set()


class OfPolynomials(Operation):
    """x, y, z and t stay letters, but a name alone is its value: factorizar(n)."""

    def staying(self, letters, held, named, count=1, is_name=False):
        return set() if is_name else held & {*USUAL}


class OfFunctions(Operation):
    """The variable stays a letter, too, named or not."""

    def staying(self, letters, held, named, count=1, is_name=False):
        has_variable = named or letters - held or letters & {*USUAL}
        return held & ({*USUAL} if has_variable else {likeliest(letters, self.first)})


class OfSequences(OfFunctions):
    """About the sequence, too: the a of a(n) = 2a(n − 1)."""

    def own_in(self, text):
        return {*self.own, *re.findall(r'(?<![A-Za-z])[A-Za-z](?=_?\()', text)}


class OfDerivatives(OfFunctions):
    """About the functions that a differential equation names, and their variable: dP/dh = −0.12P, φ″ + φ = 0."""

    def own_in(self, text):
        leibniz = re.findall(r'(?<![A-Za-z])d(?:\^?\d)?([A-Za-z]+)/d([A-Za-z]+)', text)
        return {*self.own, *sum(leibniz, ()), *re.findall(r"(?<![A-Za-z])([A-Za-z]+)'", text)}


class OfEquations(Operation):
    """As many letters as there are equations: those without a value if they are so many, else the usual ones."""

    def staying(self, letters, held, named, count=1, is_name=False):
        if named or len(letters - held) == count:
            return set()
        usual = [letter for letter in USUAL if letter in letters]
        others = [*sorted(letters - held), *(sorted(held) if count > 1 else ())]
        return held & {*[*usual, *(letter for letter in others if letter not in usual)][:count]}


def likeliest(letters, first=''):
    """The variable among some letters, where nobody names it."""
    return next((letter for letter in f'{first}xtyznuvwrs' if letter in letters), min(letters, default='x'))


def index_among(letters, held):
    """The index of a sum whose terms have these letters: Σ c from k = 1 to n is c·n."""
    return next((letter for some in (letters - held, letters) for letter in 'knjmi' if letter in some), 'k')


def operation_of(request):
    """What a request asks for; None where there is no such operation."""
    name = request.get('op')
    return OPERATIONS.get(f'{name}/{request.get("sub") or request.get("kind")}') or OPERATIONS.get(name)


# operation, or operation/sub
OPERATIONS = {
    'evaluate': Operation('tv_algebra'),
    'isprime': Operation('tv_algebra'),
    'factorint': Operation('tv_algebra'),
    'nsimplify': Operation('tv_algebra'),
    'define': Operation('tv_algebra'),
    'matrix': Operation('tv_matrix'),
    'comb': Operation('tv_comb'),
    'prog': Operation('tv_prog', 'adnrS'),
    'simplify': OfPolynomials('tv_algebra'),
    'expand': OfPolynomials('tv_algebra'),
    'factor': OfPolynomials('tv_algebra'),
    'gcd': OfPolynomials('tv_algebra'),
    'lcm': OfPolynomials('tv_algebra'),
    'radicals': OfPolynomials('tv_radicals'),
    'identity': OfPolynomials('tv_identities'),
    'comb/binom': OfPolynomials('tv_comb'),
    'comb/solve': OfFunctions('tv_comb', 'CVPD', 'n'),
    'solve': OfEquations('tv_solve'),
    'apart': OfFunctions('tv_algebra'),
    'diff': OfFunctions('tv_diff_steps'),
    'integrate': OfFunctions('tv_integrate_steps'),
    'series': OfFunctions('tv_series'),
    'limit': OfFunctions('tv_limits'),
    'limits': OfFunctions('tv_limit_tools'),
    'summation': OfFunctions('tv_sums'),
    'product': OfFunctions('tv_sums'),
    'dsolve': OfDerivatives('tv_ode', 'xyt'),
    'transform': OfFunctions('tv_transforms', first='t'),
    'transform/ilaplace': OfFunctions('tv_transforms', 's', 'sp'),
    'transform/z': OfFunctions('tv_transforms', 'n', 'nk'),
    'laplace_steps': OfDerivatives('tv_laplace_steps', 'sxyt'),
    'complex_an': OfFunctions('tv_complex_an', 'xyz'),
    'discrete': OfSequences('tv_recur', 'n'),
    'calc_lab': OfFunctions('tv_calc_lab'),
    'calc_lab/sequence': OfFunctions('tv_calc_lab', 'n'),
    'vector': OfFunctions('tv_vector'),
    'fourier_coeffs': OfFunctions('tv_fourier_coeffs'),
    'taylor_info': OfFunctions('tv_taylor_info'),
    'power_series': OfFunctions('tv_power_interval', 'n'),
    'edo': OfDerivatives('tv_edo_lab', 'xyt'),
    'multivar': OfFunctions('tv_multi'),
}
