import base from './scripts/promises.config.js'
import browsers from './scripts/browsers.js'
const last = base.at(-1)
export default [...base.slice(0, -1), { ...last, plugins: { ...last.plugins, app: { rules: { browsers: browsers([['chrome', 111], ['firefox', 115], ['safari_ios', 16.4]]) } } }, rules: { 'app/browsers': 'error' } }]
