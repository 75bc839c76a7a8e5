"""The shortest condition that tells some regions from the others, where a region is a row of signs."""

from itertools import combinations, product

import sympy as sp

RELATIONS = {sp.Eq: {0}, sp.Gt: {1}, sp.Lt: {-1}, sp.Ne: {-1, 1}, sp.Ge: {0, 1}, sp.Le: {-1, 0}}
MOST_JOINED = 3


def condition_for(wanted, regions, expressions):
    """A condition that holds in the `wanted` regions and in no other. Each region gives the signs of the expressions."""
    wanted = set(wanted)
    if wanted == set(regions):
        return sp.true
    tests = [
        [
            ((expression, relation), {signs for signs in regions if signs[place] in allowed})
            for relation, allowed in RELATIONS.items()
        ]
        for place, expression in enumerate(expressions)
    ]
    fitting, left = [], set(wanted)
    for size in range(1, len(expressions) + 1):
        for chosen in combinations(tests, size):
            for joined in product(*chosen):
                held = set.intersection(*(where for _, where in joined))
                if held and held <= wanted:
                    fitting.append(([test for test, _ in joined], held))
                    left -= held
        if not left and size >= MOST_JOINED:
            break
    alternatives = []
    while wanted:
        joined, held = max(fitting, key=lambda found: len(found[1] & wanted))
        alternatives.append(sp.And(*(written(*test) for test in joined)))
        wanted -= held
    return sp.Or(*alternatives)


def written(expression, relation):
    """a − 1 > 0 as a > 1, and a − b > 0 as a > b."""
    number, rest = expression.as_independent(*expression.free_symbols, as_Add=True)
    if number == 0 and len(rest.args) == 2 and rest.is_Add:
        first, second = sorted(rest.args, key=lambda term: term.could_extract_minus_sign())
        if second.could_extract_minus_sign():
            return relation(first, -second, evaluate=False)
    return relation(rest, -number, evaluate=False)
