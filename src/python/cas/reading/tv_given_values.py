"""Which letters of a request stand for the numbers that they hold: decided once, before its operation starts, and told."""

import re

from sympy.polys.polyerrors import PolynomialError

from tv_constants_meant import NUMBERS, letters_meant
from tv_core import UserError, current, free, freed, parse, spoken, split_top, sym
from tv_names import OF_SPACE, OPERATORS
from tv_operations import USUAL, index_among
from tv_reading import letters_held, letters_named
from tv_solutions import listed
from tv_syntax import names_in, without_brackets

# Fields of a request that are no formulas.
_OF_THE_REQUEST = ('op', 'sub', 'kind', 'var', 'dir', 'domain', 'angle', 'mode', 'letters', 'name', 'side')


def put_values_in(request, operation):
    """Takes their values from the letters that stay letters, and says which the others have: «Con a = 3 y c = 1.»"""
    # After e = 2Z, the e of the answer is one in what goes on from that, too.
    if meant := letters_meant(request) | _names_in_list(request.get('letters')) & {*NUMBERS}:
        current.letters = meant
        current.warnings += [f'«{name}» es aquí una letra, no {NUMBERS[name]}.' for name in sorted(meant)]
    if request['op'] == 'define':  # V := i·R, where V = i·R is about a letter
        taken = letters_meant({**request, 'op': 'solve', 'expr': f'y = {request.get("body")}'})
        current.warnings += [f'«{name}» es aquí {NUMBERS[name]}: para otra magnitud, usa otra letra.' for name in sorted(taken)]
    texts = _texts_of(request)
    free(operation.own_in(' '.join(texts)))
    if request['op'] in ('summation', 'product') and not request.get('var'):
        term, held = str(request.get('expr') or ''), letters_held()
        request['var'] = index_among(_letters_in([term], held) | {'i'} & names_in(term), held)
        free({request['var']})
    typed = set().union(*map(names_in, texts))
    if not typed & {*current.definitions} or request['op'] == 'define':
        return
    asked = str(request.get('expr') or '')
    pieces = split_top(without_brackets(asked))
    free({name for piece in pieces for name in _names_explained(piece)})
    pieces = [piece.lstrip('-') for piece in pieces]
    count = max(1, sum(not re.search('[<>!]', piece) for piece in pieces))
    named = _names_in_list(request.get('var'))
    held = letters_held()
    letters = _letters_in(texts, held)
    if request['op'] == 'solve' and 0 < len(letters) < count:  # a system is about its y, also where that holds a formula
        free(typed & {*USUAL} - held)
        letters = _letters_in(texts, held)
    held &= letters
    # x + derivar(x²) is about x, also beside the derivative.
    left = held & _letters_in([asked]) if {*OPERATORS, *OF_SPACE} & typed or "'" in asked else set()
    are_names = all(piece.isidentifier() or piece.isdecimal() for piece in pieces)
    is_name = are_names and any(piece in held or piece.isdecimal() for piece in pieces)
    staying = left | operation.staying(letters, held - left, named, count, is_name)
    told = held - staying
    # 2a + 1 comes to a number and shows all that it was computed with, unlike f(2) and ans.
    is_number = request['op'] == 'evaluate' and letters == told and not re.search('[=<>]', asked)
    if is_number and 'letters' not in request and not _hides_letters(typed):
        told = set()
    free(staying)
    asks_for = {asked} if request['op'] == 'evaluate' else set()  # y alone asks what it holds
    told |= _usual_with_a_formula(texts) - operation.own_in(asked) - asks_for
    if told:
        current.warnings.append(f'Con {listed([_definition_told(name) for name in sorted(told)])}.')


def letters_brought(request, reply):
    """
    The letters of an answer that nobody typed, such as the n of + 2πn: what goes on from it leaves them without a value. So are e and i
    where they are letters.
    """
    known = letters_named(' '.join(_texts_of(request))) - _names_in_list(request.get('letters')) - {*current.letters}
    return letters_named(str(reply.get('text') or '')) - known


def _names_in_list(text):
    return {name.strip() for name in str(text or '').split(',')} - {''}


def _names_explained(equation):
    """A name beside the very formula that it holds is a letter: with that put in, E = m·L² would hold for every m."""
    sides = [side.strip() for side in equation.split('=')]
    for name, other in (sides, sides[::-1]) if len(sides) == 2 else ():
        params, _ = current.definitions.get(name, (True, None))
        if params or name in letters_held() or name in names_in(other):
            continue
        with freed(letters_held()):  # after y := 2x + 1 and x := 3, y = 7 is about x
            if parse(name) == parse(other):
                yield name


def _texts_of(request):
    is_count = (request['op'], request.get('sub')) == ('comb', 'count')  # its `expr` is no formula: C, VR
    no_formulas = {*_OF_THE_REQUEST, *(('expr',) if is_count else ())}
    return [text for key, text in request.items() if key not in no_formulas and isinstance(text, str)]


def _letters_in(texts, held=()):
    """The letters of some formulas with those open that are `held`; of what is none, such as y′ = xy, those that it names."""
    found, answer, warnings = set(), current.answer, current.warnings
    current.answer, current.warnings = _only_letters, []
    try:
        for piece in [piece for text in texts for piece in split_top(without_brackets(text))]:
            with freed(held):
                try:
                    found |= {letter.name for letter in getattr(parse(piece, evaluate=False), 'free_symbols', ())}
                except (UserError, NotImplementedError, PolynomialError):
                    found |= letters_named(piece) if held else set()
    finally:
        current.answer, current.warnings = answer, warnings
    return found


def _only_letters(request):
    """Stands in for the answer of an operation inside a line, of which only the letters matter here."""
    letters = letters_named(' '.join(str(request.get(key, '')) for key in ('expr', 'lower', 'upper', 'point')))
    if request['op'] in ('limit', 'summation', 'product') or 'lower' in request:
        letters -= {request.get('var')}
    return {'text': '*'.join(letters) or '1', 'warnings': []}


def _hides_letters(names):
    return any(letters_named(name) for name in names - letters_held() if name in current.definitions)


def _usual_with_a_formula(texts):
    """Those of x, y, z and t whose formula, function or matrix is put in: not the y of derivar(x·y, y)."""
    current.put_in = set()
    _letters_in(texts)
    return current.put_in & {*USUAL} - letters_held()


def _definition_told(name):
    params, body = current.definitions[name]
    if params or name not in letters_held():
        written = re.sub(r'(?<![\w.^])([\d.]+)\*(?=[A-Za-z(])', r'\1', body).replace('*', '·')
        return f'{name}({", ".join(params)}) = {written}' if params else f'{name} = {written}'
    value = body.replace('-', '−') if re.fullmatch(r'-?[\d.]+', body) else spoken(parse(name))
    return f'{spoken(sym(name))} = {value}'
