import { testRouteGroup } from './testRouteGroup'

testRouteGroup(4)
