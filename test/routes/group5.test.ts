import { testRouteGroup } from './testRouteGroup'

testRouteGroup(5)
