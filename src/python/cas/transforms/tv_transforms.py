"""Integral transforms: Laplace and its inverse, Fourier, and Z for sequences."""

from sympy import DiracDelta, KroneckerDelta

import tv_fourier
import tv_laplace
import tv_z
from tv_core import UserError, parse, result, sym, typed_latex, value_at, variable_of
from tv_core import to_latex as L
from tv_laplace import NoConvergence
from tv_laplace_steps import inverse, with_signals

# kind → the usual variable, the variable of the transform, the sign before the braces, what works it out and what checks it
KINDS = {
    'laplace': ('t', 's', r'\mathcal{L}', tv_laplace.transform, tv_laplace.strays),
    'fourier': ('t', 'omega', r'\mathcal{F}', tv_fourier.transform, tv_fourier.strays),
    'z': ('n', 'z', r'\mathcal{Z}', tv_z.transform, tv_z.strays),
}


NAMES = {'laplace': 'de Laplace', 'fourier': 'de Fourier', 'z': 'Z'}


def op_transform(request):
    """The transform `kind` of `expr`, a function of `var`. ∫₀^∞ f e^(−st) dt; ∫ f e^(−iωt) dt; Σ x[n] z^(−n) for n ≥ 0."""
    kind = request.get('kind') or 'laplace'
    if kind == 'ilaplace':
        return inverse(request)
    if kind not in KINDS:
        raise UserError(f'Transformada desconocida: {kind}')
    usual, name, sign, transform, strays = KINDS[kind]
    text = with_signals(request.get('expr') or '')
    f = parse(text, {str(x): x for x in [variable_of(request)] if request.get('var')})
    if not hasattr(f, 'is_Add') or f.is_Relational or getattr(f, 'is_Matrix', False):
        raise UserError(f'Escribe una función de {usual}.')
    if kind == 'z':  # the impulse of a sequence is worth 1
        f = f.replace(DiracDelta, lambda at: KroneckerDelta(at, 0))
    t = variable_of(request, f)
    if f.has(sym(name)):
        raise UserError(f'La letra {L(sym(name))} es la de la transformada: usa otra en la función.')
    told = []
    try:
        found = transform(f, t, sym(name), told)
    except UserError as problem:  # it speaks of a term that the method made
        far = [value_at(f, {t: end}) for end in ((60.0, -60.0) if kind == 'fourier' else (60.0,))]
        if isinstance(problem, NoConvergence) and any(value is None or abs(value) > 1e3 for value in far):
            raise
        raise UserError(f'No conozco la transformada {NAMES[kind]} de {request["expr"].strip()}.') from None
    if (kind == 'laplace' or f.free_symbols <= {t}) and strays(f, t, found, sym(name)):
        raise UserError('La transformada que encontré no supera la comprobación con números.')
    shown = rf'{sign}\left\{{{typed_latex(text, {str(t): t})}\right\}}'
    return result(found, numeric=False, inputLatex=shown, steps=told)
