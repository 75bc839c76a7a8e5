/** What an empty notebook offers to try: the text that is computed, and how it is shown. */
export const CAS_EXAMPLES = [
  ['diff(sin(x)^2, x)', '\\operatorname{diff}\\left(\\sin^2\\left(x\\right),\\,x\\right)'],
  ['integrate(x*exp(x), x)', '\\operatorname{integrate}\\left(x\\,e^{x},\\,x\\right)'],
  ['solve(x^2-5x+6=0, x)', '\\operatorname{solve}\\left(x^2-5x+6=0,\\,x\\right)'],
  ['Define f(x)=x^4-x^3-2x^2', '\\operatorname{Define}\\;f\\left(x\\right)=x^4-x^3-2x^2'],
] as const
