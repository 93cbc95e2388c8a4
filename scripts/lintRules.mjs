const isAsk = (node) => (node.type === 'AssignmentPattern' ? node.left : node).name === 'ask'

/** Inside a function that is told how to ask, each operation is told too: one that isn't would speak up in the background. */
const passOnAsk = {
  create(context) {
    const functions = []
    const enter = (node) => void functions.push(node.params.some(isAsk))
    const leave = () => void functions.pop()
    return {
      FunctionDeclaration: enter,
      FunctionExpression: enter,
      ArrowFunctionExpression: enter,
      'FunctionDeclaration:exit': leave,
      'FunctionExpression:exit': leave,
      'ArrowFunctionExpression:exit': leave,
      CallExpression(node) {
        const { callee } = node
        const isOperation = callee.type === 'MemberExpression' && callee.object.name?.endsWith('Api')
        if (isOperation && functions.includes(true) && node.arguments.length < 2)
          context.report({ node, message: 'Pass `ask` on, as its second argument.' })
      },
    }
  },
}

export default { meta: { name: 'house' }, rules: { 'pass-on-ask': passOnAsk } }
